/*
 * Checks follow states through the API and in the seeded records. The first test changes the
 * records step by step, so each expectation depends on the calls before it.
 */
import { expect, it } from 'vitest'
import { bindApi } from '../../src/common/api/endpoint'
import { followsApi } from '../../src/common/api/follows'
import { dataOf } from '../../src/common/reply'
import { openApp } from '../../tests/openApp'

it('returns consistent follow states for both sides', async () => {
  const { services, backend } = await openApp('/pages_login/agree', { as: 'newcomer' })
  const { liveAccounts, users } = backend
  const api = bindApi(followsApi, services)
  const me = liveAccounts.of(users.byId('1005')!)
  const orchard = liveAccounts.all.find(({ name }) => name === '大山果园')!
  const other = { followAccountId: orchard.id }
  const before = liveAccounts.fansOf(orchard).length

  // The states seen from the caller's side: 1 before following, 0 after a one-sided follow, and 2
  // once the other account follows back.
  expect(await dataOf(api.isFollowStatus(other))).toBe(1)
  expect(await dataOf(api.followUser(other))).toBe(0)
  // The other side has no session here, so its follow is written directly to the records.
  liveAccounts.follow(orchard, me)
  expect(await dataOf(api.isFollowStatus(other))).toBe(2)
  // The count was taken before the caller followed, so exactly one fan is added.
  expect(await dataOf(api.getFansCount({ id: orchard.id }))).toBe(before + 1)

  const fans = () => dataOf(api.getFansList({ accountId: me.id, pageNo: 1, pageSize: 10 }))
  expect(await fans()).toMatchObject({ records: [{ accountName: '大山果园', isValid: 2 }], total: 1 })
  expect(await dataOf(api.unFollowFans(other))).toBe(0)
  // Unfollowing a fan ends the caller's own follow. The fan stays in the list, now with 0.
  expect(await fans()).toMatchObject({ records: [{ isValid: 0 }] })
  // An account cannot follow itself.
  expect(await dataOf(api.followUser({ followAccountId: me.id }))).toBe(-1)
})

it('starts with follows between accounts, some of them mutual, but none for the newcomer', async () => {
  const { backend } = await openApp('/pages_login/agree')
  const { all, followedBy, fansOf, of, followState } = backend.liveAccounts
  const [newcomer, shopper] = [of(backend.users.byId('1005')!), of(backend.users.byId('1001')!)]
  expect([...followedBy(newcomer), ...fansOf(newcomer)]).toEqual([])
  expect(followedBy(shopper).length).toBeGreaterThan(3)
  expect(all.some((one) => all.some((other) => followState(one, other) === 2))).toBe(true)
  // Names must be unique, since the test above finds an account by its name.
  expect(new Set(all.map(({ name }) => name)).size).toBe(all.length)
})
