/*
 * Runs the agent programme through its requests and compares the answers with each other rather
 * than with fixed amounts. `openProgramme` gives each test its own `world`, and switches and
 * refunds change that `world` directly between requests. Since the figures are derived from users
 * and orders, the next request must already reflect each change. The tests cover agreement between
 * pages, promotion without demotion, and the privacy of a member's friends.
 */
import { expect, it } from 'vitest'
import { createBackend } from '..'
import { flipSwitch } from '../switches/page'
import { linesOf, refund } from '../records/order'
import type { User } from '../records/users'

interface Row {
  id: string
  userId: string
  tolMoney: number
  totalMoney: string
}
/** Fields of all responses together; each request returns some of them. */
interface Answer extends Row {
  total: number
  records: Row[]
  satisfyConNum: number
  fansDirectTol: number
  agent: number
  nickName: string
}
/**
 * `data` is a record in some replies and a list in others. The intersection lets tests read either
 * form without a cast.
 */
interface Reply {
  success: boolean
  dataTol: number
  data: Answer & Row[]
}

/** Sends requests to the agent programme as one of its members. */
function openProgramme() {
  const { world, fetch } = createBackend(import.meta.env)
  world.conditions.checksFields = false
  const tokens = new Map<User, string>()
  async function ask(user: User, question: string, body: Record<string, string> = {}) {
    // The token is stored before the first `await`, so requests sent in parallel for one user
    // share a single sign-in.
    if (!tokens.has(user)) tokens.set(user, world.users.signIn(user))
    // A question with a slash is taken as a full path, any other as the name of a member request.
    const path = question.includes('/') ? question : `/dornik-agent/member/${question}`
    // `body` is spread last, so a test can replace the user's own `userId` with somebody else's.
    // The page size of 100 keeps whole lists on one page, which the sums below rely on.
    const reply = await fetch(
      new Request(`http://mall/servers/agent${path}`, {
        method: 'POST',
        body: new URLSearchParams({ userId: user.userId, pageSize: '100', ...body }),
        headers: { authorization: tokens.get(user)! },
      }),
    )
    return (await reply.json()) as Reply
  }
  const person = (name: string) => world.users.all.find((user) => user.name === name)!
  return { world, ask, person }
}

/**
 * Adds in whole fen, because sums of fractions drift: 0.1 and 0.2 become 10 and 20, and then
 * exactly 0.3.
 */
const sum = (rows: { tolMoney: number }[]) =>
  rows.reduce((fen, { tolMoney }) => fen + Math.round(tolMoney * 100), 0) / 100

it("shows consistent figures on every page, whatever a member's friends do", async () => {
  const { world, ask, person } = openProgramme()
  const promoter = person('promoter')

  async function agree(user: User) {
    const [all, done, open, fans, totals, progress, history] = await Promise.all([
      ask(user, 'queryDerictMemAll'),
      ask(user, 'queryDerictMemComplete'),
      ask(user, 'queryDerictMemNoComplete'),
      ask(user, 'queryFansDetails'),
      ask(user, 'queryFansTolInfo'),
      ask(user, 'rateOfProgress'),
      ask(user, 'queryHistoryPaymentTolInfoByOne'),
    ])
    const count = all.dataTol
    expect([totals.data.fansDirectTol, fans.dataTol, done.data.total + open.data.total]).toEqual(
      Array(3).fill(count),
    )
    expect(all.data.satisfyConNum).toBe(done.data.total)
    const spent = progress.data.tolMoney
    // The first history row is the running cycle, so it must equal the progress figure, as must
    // the rows of the full list and of its two halves.
    expect([
      sum(all.data.records),
      sum([...done.data.records, ...open.data.records]),
      Number(history.data.records[0]?.totalMoney),
    ]).toEqual(Array(3).fill(spent))

    for (const fan of fans.data) {
      const detail = (await ask(user, 'queryFansDetailsByone', { userId: fan.id })).data
      // Both lists give the member id, one as `id` and the other as `userId`. A fan without a row
      // yields `undefined` and fails the comparison.
      const row = all.data.records.find(({ userId }) => userId === fan.id)
      expect(detail.tolMoney).toBe(row?.tolMoney)
    }
    return { count, spent }
  }

  const before = await agree(promoter)
  const goods = ['明前龙井', '硅胶冰格', '竹浆抽纸', '机械键盘']
  for (let step = 0; step < 24; step++) {
    // Any sequence is fine as long as it is reproducible.
    const choice = (step * 7 + (step >> 2) * 5) % 11
    // Steps 0 to 5 give the choices 0, 7, 3, 10, 0 and 7: an invitation, two orders, a refund, an
    // invitation and an order.
    if (choice < 3) flipSwitch(world, '好友接受邀请注册', ['', '13910000001', '13800000003'][choice])
    else if (choice < 8) flipSwitch(world, '最新的粉丝下单', goods[step % goods.length])
    else {
      const [order] = world.orders.all
      refund(order!, order!.shops[0]!, linesOf(order!).slice(0, 1))
    }
    if (step % 6 === 5)
      for (const user of [promoter, person('许知夏'), person('franchise')]) await agree(user)
  }
  const after = await agree(promoter)
  // Guards against a run in which the switches did nothing and the pages agreed only because
  // nothing had changed.
  expect(after.count).toBeGreaterThan(before.count)
  expect(after.spent).toBeGreaterThan(before.spent)
})

it('promotes a member when six friends have reached the same level, and never demotes', async () => {
  const { world, ask, person } = openProgramme()
  const promoter = person('promoter')
  const levelOf = async (user: User) =>
    (await ask(user, 'proxyWithoutLogin', { phone: user.phone })).data.agent
  const helpersOf = async () => (await ask(promoter, 'underlingAgentInfo')).data.total

  flipSwitch(world, '好友接受邀请注册')
  expect([await levelOf(promoter), await helpersOf()]).toEqual([1, 5])
  flipSwitch(world, '最新的粉丝下单', '硅胶冰格')
  expect(await levelOf(promoter)).toBe(1)
  // A friend without a level needs only the cycle's spending of 10,000 fen to reach level 1. This
  // order gets there, which makes six helpers and lifts the promoter in the same pass.
  flipSwitch(world, '最新的粉丝下单')
  expect(await levelOf(promoter)).toBe(2)
  // From now on, only friends with a store of their own count.
  expect(await helpersOf()).toBe(0)

  const [order] = world.orders.all
  refund(order!, order!.shops[0]!)
  // Spending is derived and drops with a refund, but the level is stored and stays.
  expect(await levelOf(promoter)).toBe(2)
})

it('shows no member the friends of others', async () => {
  const { ask, person } = openProgramme()
  const [promoter, newcomer] = [person('promoter'), person('newcomer')]
  const answers = await Promise.all([
    ask(newcomer, 'proxyWithoutLogin', { phone: promoter.phone }),
    ask(newcomer, 'queryFansDetails', { userId: promoter.userId }),
    ask(newcomer, 'queryFansDetailsByone', { userId: '882001' }),
    ask(newcomer, '/searched-api/api/common/v1/SalesOperations/queryAgentCondition', { userId: '881004' }),
  ])
  expect(answers.map(({ success }) => success)).toEqual([false, false, false, false])
  // This request answers a stranger's number with empty data instead of a refusal.
  expect((await ask(newcomer, 'queryUserByPhoneOrID', { phone: '13910000001' })).data).toBeNull()
  for (const phone of ['13910000001', '2001', '882001'])
    expect((await ask(promoter, 'queryUserByPhoneOrID', { phone })).data.nickName).toBe('许知夏')
})
