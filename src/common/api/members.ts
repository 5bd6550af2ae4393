import type { ApiEnvelope, ListPage, Paging } from '../reply'
import type { Services } from '../services'
import { agent, promotionProxy } from './endpoint'

/** 1 community manager, 2 franchise store, 3 partner, 0 or missing for all others. */
export type AgentLevel = 0 | 1 | 2 | 3

/** A member of the agent programme. */
export interface AgentMember {
  /** The id in the agent programme, used in requests. */
  id: string
  /** The mall's user id, shown to other users. */
  userId: string
  phone: string
  nickName: string
  avatar: string
  agent?: AgentLevel
  /** The current cycle, as text. */
  cycTime?: string
}

/** A direct member's spending in the current cycle, in yuan. */
export interface Spender {
  userId: string
  nickName: string
  tolMoney: number
  avatar?: string
  phone?: string
}

export interface Fan {
  id: string
  avatar?: string
  nickName?: string
  username: string
  phone: string
  /** When the fan was bound to the inviter. */
  createdAt: string
  /** Number of users invited by the fan. */
  lowerTotal: number
}

export interface FanDetail extends AgentMember {
  tolMoney?: number
  createdAt: string
  /** When the member reached the current level. */
  upTime?: string
}

/** A member who has reached the reward standard. The higher of the two levels counts. */
export interface QualifiedMember {
  user_id?: string
  userId?: string
  phone: string
  agent_type?: AgentLevel
  agent?: AgentLevel
  /** Shown when the member has no level. */
  qtys?: string
}

/** `userId` is the member's id in the agent programme. */
interface MemberId {
  userId: string
}
type Level = MemberId & { agent: AgentLevel | undefined }
type Page = MemberId & Paging

/** An endpoint for lists that return their total beside the data, in `dataTol`. */
export const listWithTotal =
  <Row, More extends object, Sent extends object>(path: string, server = agent) =>
  (services: Services) =>
  async (body: Sent): Promise<ApiEnvelope<ListPage<Row> & Partial<More>>> => {
    const ask = server<Row[] | ({ records?: Row[] } & More) | null, Sent>(path)(services)
    const reply = (await ask(body)) as Awaited<ReturnType<typeof ask>> & { dataTol?: number }
    if (!reply.success) return reply
    const data = Array.isArray(reply.data) ? { records: reply.data } : reply.data
    return { ...reply, data: { ...data, total: reply.dataTol } } as ApiEnvelope<ListPage<Row> & Partial<More>>
  }

/** A member's earnings from invited users in one cycle. */
export interface CycleReward {
  cycleTime: string
  totalMoney: string
}

/** Member figures, available from the mall's server and the promotion market's. */
const figures = (server: typeof agent, folder: string) => ({
  proxyWithoutLogin: server<AgentMember, { phone: string }>(`${folder}/proxyWithoutLogin`),

  /** Total spending of all direct members in the current cycle. */
  rateOfProgress: server<{ tolMoney?: number }, Level>(`${folder}/rateOfProgress`),
  /** Whether the member's own purchases are sufficient. */
  memberValidNew: server<{ selfBuyStatus?: boolean }, Level>(`${folder}/memberValidNew`),
  /** Number of direct members who have reached the member's level. */
  underlingAgentInfo: server<{ total?: number }, Page>(`${folder}/underlingAgentInfo`),
  queryDerictMemAll: listWithTotal<Spender, { satisfyConNum: number }, Page>(
    `${folder}/queryDerictMemAll`,
    server,
  ),
  queryFansDetailsByone: server<FanDetail, MemberId>(`${folder}/queryFansDetailsByone`),
})

export const marketMembersApi = {
  ...figures(promotionProxy, '/wexa-agent/member'),
  rewardsRecords: promotionProxy<ListPage<CycleReward>, Page>('/wexa-agent/member/rewardsRecords'),
}

/** The agent programme: invited users, and the earnings from them. */
export const membersApi = {
  ...figures(agent, '/dornik-agent/member'),

  /** Direct members who have reached this cycle's standard, and those who have not. */
  queryDerictMemComplete: agent<ListPage<Spender>, Page>('/dornik-agent/member/queryDerictMemComplete'),
  queryDerictMemNoComplete: agent<ListPage<Spender>, Page>('/dornik-agent/member/queryDerictMemNoComplete'),
  queryAgentCondition: agent<
    { aimAgentHasConditionList?: QualifiedMember[]; startTime?: string; endTime?: string },
    MemberId
  >('/searched-api/api/common/v1/SalesOperations/queryAgentCondition', { bareData: true }),
  aimAgentHasNoCondition: agent<{ aimAgentHasNoConditionList?: QualifiedMember[] }, Level>(
    '/searched-api/api/common/v1/SalesOperations/aimAgentHasNoCondition',
    { bareData: true },
  ),

  /** Spending of direct members, by cycle. */
  queryHistoryPaymentTolInfoByOne: agent<ListPage<CycleReward>, Page>(
    '/dornik-agent/member/queryHistoryPaymentTolInfoByOne',
  ),

  queryFansTolInfo: agent<
    { fansDirectTol?: number; fansTodayNew?: number; fansYesterDayNew?: number },
    MemberId
  >('/dornik-agent/member/queryFansTolInfo'),
  /** `orderBy`: 1 registration date, 2 number of invited users. `orderNum`: 1 descending, 2 ascending. */
  queryFansDetails: listWithTotal<Fan, object, Page & { orderBy: 1 | 2; orderNum: 1 | 2 }>(
    '/dornik-agent/member/queryFansDetails',
  ),
  /** Finds one of the member's fans by phone or id. */
  queryUserByPhoneOrID: agent<
    (Pick<AgentMember, 'id' | 'nickName' | 'avatar'> & Partial<Pick<AgentMember, 'userId'>>) | null,
    MemberId & { phone: string }
  >('/dornik-agent/member/queryUserByPhoneOrID'),
}
