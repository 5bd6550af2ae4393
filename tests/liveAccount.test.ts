import { describe, expect, it } from 'vitest'
import { getStored } from '@/common/stored'
import { openApp } from './openApp'
import { signIn } from './signIn'

const room = '/pages_live_app/live_room?no=1'

describe('a page of the live portal', () => {
  it('offers a guest to sign in, and opens afterwards', async () => {
    const app = await openApp(room)
    const { see, tap, at, requests, stack } = app
    await see('还未登录哦,请先登录!')
    expect(requests.filter(({ path }) => path.startsWith('/servers/portal'))).toEqual([])
    await tap('去登录')
    await at('/pages_login/index')
    await signIn(app)
    await at(room)
    await see('直播间不存在')
    expect(getStored('accountId')).toBe('L1001')
    expect(stack()).toEqual([room])
  })

  it('shows why the live account is missing, and requests it again', async () => {
    const { see, tap, gone } = await openApp(room, { as: 'shopper', lost: ['/vrelTokenLogin'] })
    await tap('重新加载')
    await gone('重新加载')
    await see('直播间不存在')
  })

  it('can be left while the live account loads', async () => {
    const { see, tap, at } = await openApp(room, {
      as: 'shopper',
      answers: (answer, path) => (path.endsWith('/vrelTokenLogin') ? new Promise(() => {}) : answer),
    })
    await see('正在加载中')
    await tap('首页')
    await at('/pages/home')
  })

  it('shows the room list to guests', async () => {
    const { see } = await openApp('/pages_live_app/live_list')
    await see('大山果园')
  })
})

it('renews an expired live token in the background, once for all requests', async () => {
  const { services, flipSwitch, settle, stack, requests } = await openApp(room, { as: 'shopper' })
  await settle()
  flipSwitch('让直播账号失效')
  const ask = () => services.$wxhttps('/portal/short/clipZoneCollect/listClipZone', 'POST')
  const replies = await Promise.all([ask(), ask()])
  expect(replies.map((reply) => reply?.data.success)).toEqual([true, true])
  expect(requests.filter(({ path }) => path.endsWith('/vrelTokenLogin'))).toHaveLength(2)
  expect(stack()).toHaveLength(1)
})

it('does not repeat a request after another user has signed in', async () => {
  const path = '/portal/accountInfo/getAccountByUser'
  let arrive = () => {}
  const way = new Promise<void>((done) => (arrive = done))
  const { services, flipSwitch, settle, switchUser, requests } = await openApp(room, {
    as: 'shopper',
    answers: async (answer, from) => {
      if (from.endsWith(path)) await way
      return answer
    },
  })
  await settle()
  flipSwitch('让直播账号失效')
  const reply = services.$wxhttps(path, 'POST')
  await switchUser('promoter', '/pages_live_app/live_list')
  arrive()
  expect(await reply).toBeUndefined()
  expect(requests.filter((request) => request.path.endsWith(path))).toHaveLength(1)
})

it("opens the login page when the mall's sign-in has expired too", async () => {
  const { services, flipSwitch, settle, see, pass, at } = await openApp(room, { as: 'shopper' })
  await settle()
  flipSwitch('让直播账号失效')
  flipSwitch('让商城登录失效')
  void services.$wxhttps('/portal/accountInfo/getAccountByUser', 'POST')
  await see('登录已失效，请重新登录')
  await pass(2000)
  await at('/pages_login/index')
})
