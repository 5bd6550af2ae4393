import type { ApiEnvelope, ListPage, Paging } from '../reply'
import type { Services } from '../services'
import { agent, promotionProxy } from './endpoint'

/** 1 community manager, 2 franchise store, 3 partner; 0 or missing for everybody else. */
export type AgentLevel = 0 | 1 | 2 | 3

/** Somebody as a member of the agent programme. */
export interface AgentMember {
  /** Of the programme: requests name people by it. */
  id: string
  /** Of the mall: the number that people know each other by. */
  userId: string
  phone: string
  nickName: string
  avatar: string
  agent?: AgentLevel
  /** The current cycle, in words. */
  cycTime?: string
}

/** What a direct member has spent in the cycle, in yuan. */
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
  /** When he was bound to his inviter. */
  createdAt: string
  /** How many he has invited himself. */
  lowerTotal: number
}

export interface FanDetail extends AgentMember {
  tolMoney?: number
  createdAt: string
  /** When he reached his level. */
  upTime?: string
}

/** A member in the lists of who has reached the reward standard. The higher of his two levels counts. */
export interface QualifiedMember {
  user_id?: string
  userId?: string
  phone: string
  agent_type?: AgentLevel
  agent?: AgentLevel
  /** Stands for his level where he has none. */
  qtys?: string
}

/** The member's id. */
interface Own {
  userId: string
}
type Level = Own & { agent: AgentLevel | undefined }
type Page = Own & Paging

/** Some lists tell beside their data how many there are. */
export const counted =
  <Row, More extends object, Sent extends object>(path: string, server = agent) =>
  (services: Services) =>
  async (body: Sent) => {
    const ask = server<Row[] | ({ records?: Row[] } & More) | null, Sent>(path)(services)
    const reply = (await ask(body)) as Awaited<ReturnType<typeof ask>> & { dataTol?: number }
    if (!reply.success) return reply
    const data = Array.isArray(reply.data) ? { records: reply.data } : reply.data
    return { ...reply, data: { ...data, total: reply.dataTol } } as ApiEnvelope<ListPage<Row> & Partial<More>>
  }

/** What a member earns with the people whom he has brought here, cycle by cycle. */
export interface CycleReward {
  cycleTime: string
  totalMoney: string
}

/** What two servers tell of a member: the mall's, and the promotion market's. */
const figures = (server: typeof agent, folder: string) => ({
  proxyWithoutLogin: server<AgentMember, { phone: string }>(`${folder}/proxyWithoutLogin`),

  /** What all direct members have spent in this cycle. */
  rateOfProgress: server<{ tolMoney?: number }, Level>(`${folder}/rateOfProgress`),
  /** Whether the member's own purchases are enough. */
  memberValidNew: server<{ selfBuyStatus?: boolean }, Level>(`${folder}/memberValidNew`),
  /** How many direct members have come as far as he. */
  underlingAgentInfo: server<{ total?: number }, Page>(`${folder}/underlingAgentInfo`),
  queryDerictMemAll: counted<Spender, { satisfyConNum: number }, Page>(`${folder}/queryDerictMemAll`, server),
  queryFansDetailsByone: server<FanDetail, Own>(`${folder}/queryFansDetailsByone`),
})

export const marketMembersApi = {
  ...figures(promotionProxy, '/wexa-agent/member'),
  rewardsRecords: promotionProxy<ListPage<CycleReward>, Page>('/wexa-agent/member/rewardsRecords'),
}

/** The agent programme: whom somebody has brought here, and what comes of it. */
export const membersApi = {
  ...figures(agent, '/dornik-agent/member'),

  /** The direct members who have reached the standard of this cycle, and those who have not. */
  queryDerictMemComplete: agent<ListPage<Spender>, Page>('/dornik-agent/member/queryDerictMemComplete'),
  queryDerictMemNoComplete: agent<ListPage<Spender>, Page>('/dornik-agent/member/queryDerictMemNoComplete'),
  queryAgentCondition: agent<
    { aimAgentHasConditionList?: QualifiedMember[]; startTime?: string; endTime?: string },
    Own
  >('/searched-api/api/common/v1/SalesOperations/queryAgentCondition'),
  aimAgentHasNoCondition: agent<{ aimAgentHasNoConditionList?: QualifiedMember[] }, Level>(
    '/searched-api/api/common/v1/SalesOperations/aimAgentHasNoCondition',
  ),

  /** What direct members have spent, cycle by cycle. */
  queryHistoryPaymentTolInfoByOne: agent<ListPage<CycleReward>, Page>(
    '/dornik-agent/member/queryHistoryPaymentTolInfoByOne',
  ),

  queryFansTolInfo: agent<{ fansDirectTol?: number; fansTodayNew?: number; fansYesterDayNew?: number }, Own>(
    '/dornik-agent/member/queryFansTolInfo',
  ),
  /** By registration (1) or by how many they have invited (2); the most first (1) or last (2). */
  queryFansDetails: counted<Fan, object, Page & { orderBy: 1 | 2; orderNum: 1 | 2 }>(
    '/dornik-agent/member/queryFansDetails',
  ),
  /** Finds one of the member's fans by his phone or id. */
  queryUserByPhoneOrID: agent<
    (Pick<AgentMember, 'id' | 'nickName' | 'avatar'> & Partial<Pick<AgentMember, 'userId'>>) | null,
    Own & { phone: string }
  >('/dornik-agent/member/queryUserByPhoneOrID'),
}
