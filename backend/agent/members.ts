/*
 * Answers the agent programme's requests about a member's own figures and direct fans. Each route
 * passes a sign-in check and a field check before its handler, which takes the figures from
 * `membersOf` and turns fen into yuan. `forOwnAccount` wraps the routes whose `userId` must be the
 * signed-in member; the others compare the request with `c.var.user` themselves. `shared`
 * registers a route on both servers, `own` on the agent server alone.
 */
import { midnight } from '../../src/common/dates'
import { timeText } from '../dates'
import { oneOf, unused, whole } from '../accepts'
import { yuan, yuanNumber } from '../money'
import { memberIdOf as idOf, type User } from '../records/users'
import {
  agent,
  form,
  listPage,
  ok,
  promotionProxy,
  promotionSignedIn,
  recordsPage,
  refuse,
  signedIn,
  type Call,
  type Middleware,
} from '../servers'
import { cycleAt, cycleText, membersOf, type Cycle } from './records'

/** What the agent programme shows its members about themselves and the people they have invited. */

const memberOf = ({ var: { world } }: Call, user: User) => ({
  id: idOf(user),
  userId: user.userId,
  phone: user.phone,
  nickName: user.nickname,
  avatar: user.avatar,
  agent: membersOf(world).levelOf(user),
  cycTime: cycleText(cycleAt(Date.now())),
})

/** Some of these lists return the total beside their data. */
const withTotal = (c: Call, data: unknown, { pageNum, pageSize, total }: ReturnType<typeof listPage>) =>
  c.json({ code: 200, success: true, msg: '操作成功', data, pageNum, pageSize, dataTol: total })

/** The promotion market serves the same data on a server of its own. */
function shared(name: string, answer: (c: Call) => Response, fields = unused({})) {
  // The sign-in check has to come first, because the handlers read `c.var.user`. The two servers
  // differ in the path's start and in that check.
  agent.post(`/dornik-agent/member/${name}`, signedIn, fields, answer)
  promotionProxy.post(`/wexa-agent/member/${name}`, promotionSignedIn, fields, answer)
}

shared('proxyWithoutLogin', (c) =>
  form(c).phone === c.var.user.phone ? ok(c, memberOf(c, c.var.user)) : refuse(c, '手机号与登录账号不一致'),
)

/** Requests about a member's own figures, by either of the member's ids. */
const forOwnAccount = (answer: (c: Call, user: User) => Response) => (c: Call) => {
  const { user } = c.var
  // Apps may send either id, as a number or a text. A missing `userId` becomes the text
  // "undefined", matches neither id and is refused.
  const isOwn = [idOf(user), user.userId].includes(String(form(c).userId))
  return isOwn ? answer(c, user) : refuse(c, '无权查看该会员')
}
type Answer = Parameters<typeof forOwnAccount>[0]
const own = (path: string, answer: Answer, fields = unused({})) =>
  agent.post(path, signedIn, fields, forOwnAccount(answer))
/**
 * When `fields` is left out, `undefined` is passed on and the default of `shared` applies.
 */
const figure = (name: string, answer: Answer, fields?: Middleware) =>
  shared(name, forOwnAccount(answer), fields)

const level = unused({ agent: whole })

// Without a cycle argument, the sum covers the running cycle of all direct fans, not the member's
// own spending.
figure(
  'rateOfProgress',
  (c, user) => ok(c, { tolMoney: yuanNumber(membersOf(c.var.world).spentByFansOf(user)) }),
  level,
)
figure('memberValidNew', (c, user) => ok(c, { selfBuyStatus: membersOf(c.var.world).isReached(user) }), level)
figure(
  'underlingAgentInfo',
  (c, user) => {
    // Helpers are fans at the member's own level or above, up to level 2, so this count can fall
    // to 0 right after a promotion.
    const { levelOf, helpersOf } = membersOf(c.var.world)
    // There is no total for members without a level.
    return ok(c, { total: levelOf(user) ? helpersOf(user).length : undefined })
  },
  unused({ pageSize: oneOf(1), pageNum: oneOf(10) }),
)

/** Direct members with their spending in this cycle, highest first. */
function spenders({ var: { world } }: Call, user: User, wanted?: (fan: User) => boolean) {
  const { fansOf, spentBy } = membersOf(world)
  // Without `wanted` every fan is kept. A `false` from it survives, since `??` replaces only null
  // and undefined. Sorting happens in fen, before the amounts are converted.
  return fansOf(user)
    .filter((fan) => wanted?.(fan) ?? true)
    .map((fan) => ({ fan, spent: spentBy(fan) }))
    .sort((a, b) => b.spent - a.spent)
    .map(({ fan, spent }) => ({
      userId: idOf(fan),
      avatar: fan.avatar,
      nickName: fan.nickname,
      phone: fan.phone,
      tolMoney: yuanNumber(spent),
    }))
}

figure('queryDerictMemAll', (c, user) => {
  const { pageNum, pageSize } = form(c)
  const { fansOf, isReached } = membersOf(c.var.world)
  const page = listPage(spenders(c, user), pageNum, pageSize)
  // Counted over all fans, not just this page. The arrow is needed: passing `isReached` directly
  // would hand it the index as its `cycle`.
  const satisfyConNum = fansOf(user).filter((fan) => isReached(fan)).length
  return withTotal(c, { records: page.list, satisfyConNum }, page)
})

// The two lists split the fans by one test, so each fan is in exactly one of them and their totals
// add up to the full list.
for (const [path, reached] of [
  ['queryDerictMemComplete', true],
  ['queryDerictMemNoComplete', false],
] as const) {
  own(`/dornik-agent/member/${path}`, (c, user) => {
    const { pageNum, pageSize } = form(c)
    const wanted = (fan: User) => membersOf(c.var.world).isReached(fan) === reached
    return ok(c, recordsPage(spenders(c, user, wanted), pageNum, pageSize))
  })
}

/**
 * Not registered through `shared`, because the two servers use different names for the same list.
 */
const rewards = forOwnAccount((c, user) => {
  const { pageNum, pageSize } = form(c)
  const { cyclesOf, spentByFansOf } = membersOf(c.var.world)
  // The cycle is passed explicitly, as the sum would otherwise be that of the running cycle in
  // each row. Its text also serves as the row's id.
  const reward = (cycle: Cycle) => ({
    id: cycleText(cycle),
    cycleTime: cycleText(cycle),
    totalMoney: yuan(spentByFansOf(user, cycle)),
  })
  return ok(c, recordsPage(cyclesOf(user).map(reward), pageNum, pageSize))
})
agent.post('/dornik-agent/member/queryHistoryPaymentTolInfoByOne', signedIn, rewards)
promotionProxy.post('/wexa-agent/member/rewardsRecords', promotionSignedIn, rewards)

own('/dornik-agent/member/queryFansTolInfo', (c, user) => {
  const fans = membersOf(c.var.world).fansOf(user)
  /** Members who joined the given number of days ago. */
  const joinedOn = (ago: number) =>
    fans.filter(({ invitedAt = 0 }) => midnight(invitedAt) === midnight(Date.now(), -ago)).length
  // Calendar days are compared, not spans of 24 hours: a fan who joined at 23:50 counts as
  // yesterday's at 00:10, twenty minutes later.
  return ok(c, { fansDirectTol: fans.length, fansTodayNew: joinedOn(0), fansYesterDayNew: joinedOn(1) })
})

own('/dornik-agent/member/queryFansDetails', (c, user) => {
  const { pageNum, pageSize, orderBy, orderNum } = form(c)
  const { fansOf } = membersOf(c.var.world)
  // Field 2 ranks by the fan's own number of fans. Any other value, or none, ranks by the time of
  // joining.
  const rankOf = (fan: User) => (Number(orderBy) === 2 ? fansOf(fan).length : (fan.invitedAt ?? 0))
  // With -1 the higher rank comes first: ranks 3 and 5 give -1 * (3 - 5) = 2, which puts 5 ahead.
  const turn = Number(orderNum) === 2 ? 1 : -1
  // Sorting in place does no harm to the stored users, since `fansOf` filters them into a new
  // array. It must precede paging, or only the page itself would be in order.
  const fans = fansOf(user).sort((a, b) => turn * (rankOf(a) - rankOf(b)))
  const page = listPage(fans, pageNum, pageSize)
  const rows = page.list.map((fan) => ({
    id: idOf(fan),
    avatar: fan.avatar,
    nickName: fan.nickname,
    username: fan.phone,
    phone: fan.phone,
    createdAt: timeText(fan.invitedAt),
    lowerTotal: fansOf(fan).length,
  }))
  return withTotal(c, rows, page)
})

/** One of the member's fans. */
shared('queryFansDetailsByone', (c) => {
  const { fansOf, spentBy, levelSince } = membersOf(c.var.world)
  // Here `userId` names the fan, not the member asking, so `forOwnAccount` cannot be used.
  const wanted = c.var.world.users.named(String(form(c).userId))
  // Searching only the member's own fans gives the same refusal for an unknown id and for somebody
  // else's fan.
  const fan = fansOf(c.var.user).find((each) => each === wanted)
  if (!fan) return refuse(c, '该用户不是您的粉丝')
  return ok(c, {
    ...memberOf(c, fan),
    tolMoney: yuanNumber(spentBy(fan)),
    createdAt: timeText(fan.invitedAt),
    upTime: timeText(levelSince(fan)),
  })
})

own('/dornik-agent/member/queryUserByPhoneOrID', (c, user) => {
  const { phone = '' } = form(c)
  // Despite its name, `phone` may also hold an id. Without a match among the fans the reply
  // succeeds with no data.
  const wanted = c.var.world.users.named(phone)
  const fan = membersOf(c.var.world)
    .fansOf(user)
    .find((each) => each === wanted)
  return ok(c, fan && { id: idOf(fan), userId: fan.userId, nickName: fan.nickname, avatar: fan.avatar })
})

/** Direct members, at most one level below the user, who have or have not met this cycle's standard. */
function qualified({ var: { world } }: Call, user: User, reached: boolean) {
  const { fansOf, isReached, levelOf } = membersOf(world)
  // A member of level 2 sees fans from level 1 upwards. For levels 0 and 1 the limit is 0 or less,
  // so no fan is left out by level.
  return fansOf(user)
    .filter((fan) => levelOf(fan) >= levelOf(user) - 1 && isReached(fan) === reached)
    .map((fan) => ({ user_id: fan.userId, phone: fan.phone, agent: levelOf(fan), qtys: '普通用户' }))
}

/** These two responses have no `success`. */
const sales = '/searched-api/api/common/v1/SalesOperations'
own(`${sales}/queryAgentCondition`, (c, user) => {
  const { from, to } = cycleAt(Date.now())
  const aimAgentHasConditionList = qualified(c, user, true)
  // `to` is already the first moment of the next cycle, so one millisecond less gives the last
  // moment of this one.
  return c.json({
    data: { aimAgentHasConditionList, startTime: timeText(from), endTime: timeText(to - 1) },
  })
})
own(
  `${sales}/aimAgentHasNoCondition`,
  (c, user) => c.json({ data: { aimAgentHasNoConditionList: qualified(c, user, false) } }),
  level,
)
