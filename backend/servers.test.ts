/*
 * Runs the app's own request functions against the backend within one process: the global `fetch`
 * is replaced, so each call becomes a `Request` handed to `backend.fetch`. The tests look at what
 * the app's functions make of the replies, not at raw responses. Each test gets a new backend, so
 * a switch flipped in one does not carry over to the next.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createServices, type Services } from '../src/common/services'
import { openPaths } from '../src/common/api/openPaths'
import { ReportedError } from '../src/common/reply'
import { notice, openStorage } from '../src/kit'
import { createBackend, type Backend } from '.'
import { flipSwitch } from './switches/page'

let backend: Backend

beforeEach(async () => {
  backend = createBackend(import.meta.env)
  const dream = { accessToken: 'live' }
  localStorage.setItem('mall.userInfo', JSON.stringify({ userId: '1001', dream }))
  await openStorage()
  // Relative addresses are resolved against the page, since `Request` needs an absolute one.
  vi.stubGlobal('fetch', (url: string, init: RequestInit) =>
    backend.fetch(new Request(new URL(url, location.href), init)),
  )
  // Keeps the warning of `reportUnread` out of the test output.
  vi.spyOn(console, 'warn').mockImplementation(() => {})
})
afterEach(() => localStorage.clear())

/**
 * Values that a wrong encoding would damage: Chinese text with quotes, a list, an empty text and a
 * zero.
 */
const fields = { name: '红富士 "特级"', ids: [1, 2], nothing: '', count: 0 }
const json = { contentType: 'application/json' }

it.each<[server: string, ask: (services: Services) => Promise<unknown>]>([
  ['mall', ({ $http }) => $http('/new', 'POST', fields)],
  ['mall, in the address', ({ $http }) => $http('/new', 'GET', fields)],
  ['mall, as JSON', ({ httplive }) => httplive.post('/new', fields, json)],
  ['mall, as a bare text', ({ httplive }) => httplive.post('/new', '10001', json)],
  ['promotion market', ({ httplive }) => httplive.promotionPost('/new', fields)],
  ['voucher partner', ({ httplive }) => httplive.postVor('/new', fields, { service: '/a' })],
  ['live portal', ({ $wxhttps }) => $wxhttps('/portal/new', 'POST', fields)],
  ['meal coupons', ({ mealCouponPost }) => mealCouponPost('/new/1', fields).catch(() => {})],
])("responds to the app's requests: %s", async (_, ask) => {
  // A call that yields nothing, as the caught one for meal coupons does, is judged by the text of
  // the notice instead.
  const reply = JSON.stringify((await ask(createServices())) ?? notice.text)
  expect(reply).toContain('服务暂未开放')
})

it('tells promoters that their account is suspended', async () => {
  flipSwitch(backend.world, '暂停推广市场账号')
  const { httplive } = createServices()
  await expect(httplive.promotionPost('/api/orders')).rejects.toThrow(ReportedError)
  // During the suspension this path still resolves, with code 404, while the one above rejects.
  expect((await httplive.promotionPost('/api/common/goods')).code).toBe(404)
})

it('refuses a field that nothing reads, such as a misspelled filter', async () => {
  const { $http2 } = createServices()
  const search = (filter: object) =>
    $http2(openPaths.shops.searchShops, 'POST', { userId: '', shopTypeId: 9, ...filter })
  expect((await search({ shopName: '果' }))?.data.success).toBe(true)
  // The route reads `shopName`, so `shopname` stays in `unread`, and `reportUnread` turns the
  // success into a refusal.
  expect((await search({ shopname: '果' }))?.data.message).toBe('参数有误：shopname')
})
