import { describe, expect, it, vi } from 'vitest'
import { readCredential } from '@/kit'
import { openServices } from '../../../tests/openServices'
import { openPaths } from '../api/openPaths'
import { findLiveAccount } from './liveAccount'
import { saveAccount } from './savedAccounts'
import { saveSignIn, routeAfterLogin } from './signIn'
import { getStored, setStored, type Stored } from '../stored'
import type { UserInfo } from './user'

const user: UserInfo = {
  userId: '1001',
  token: 'Bearer abc',
  phone: '13800000001',
  nickname: '林小满',
  avatar: '',
  adManagement: '1',
}
const signedIn: Partial<Stored> = { userInfo: user, token: user.token, isLogin: true }

const { queryInviterRelation, bindInviterRelation } = openPaths.inviters

const ok = (data: unknown = null) => ({ code: 200, success: true, data, message: '' })
const refused = { code: 500, success: false, data: null, message: '没有' }

const accountInfo = { accountId: 'L1', accountName: '满满', accountAvatar: '' }
const liveAccount = { accessToken: 'live', userId: 'P1', kelvoUserId: 'K1', phone: user.phone, accountInfo }

describe('after a sign-in', () => {
  it("removes the previous user's sign-ins at all servers", async () => {
    const app = await openServices({ ...signedIn, promotionToken: 'his', accessToken: 'his' })
    saveSignIn(app, { ...user, userId: '1002', token: 'Bearer new' })
    expect(getStored('promotionToken')).toBe('')
    expect(getStored('accessToken')).toBe('')
    expect(getStored('token')).toBe('Bearer new')
    expect(app.$store.state.user.userId).toBe('1002')
  })

  it('keeps the goods that a guest wants to order, also after the orders of another user', async () => {
    const skuData: Stored['skuData'] = { type: 1, skuData: [] }
    const app = await openServices({ ...signedIn, skuData: { type: 2, skuData: [] } })
    app.$store.unLogin()
    setStored('skuData', skuData)
    saveSignIn(app, { ...user, userId: '1002' })
    expect(getStored('skuData')).toEqual(skuData)
  })

  it.each<[string, Partial<Stored>, string[]]>([
    ['to the home tab', {}, ['/pages/home']],
    [
      'to the page that required the sign-in, replacing login',
      { sourceRouteObj: { type: 'navigateTo', url: '/pages_user/order/search?id=1' } },
      ['/pages_user/order/search?id=1'],
    ],
    ['to a shared live room', { shareLiveParams: { roomNo: '7' } }, ['/pages_live_wx/index?roomNo=7']],
  ])('continues %s', async (_, stored, stack) => {
    const app = await openServices({ ...signedIn, ...stored }, '/pages_login/index')
    await routeAfterLogin(app)
    await vi.waitFor(() => expect(app.stack()).toEqual(stack))
    expect(getStored('sourceRouteObj')).toBe('')
  })

  it.each([
    ['binds the user to the inviter', refused, [queryInviterRelation, bindInviterRelation]],
    ['keeps an earlier inviter', ok({}), [queryInviterRelation]],
  ])('%s', async (_, relation, paths) => {
    const app = await openServices(signedIn, '/pages_login/index')
    app.$store.wxminidatafun({ type: '1', uid: '1004' })
    app.answer(relation, ok())
    await routeAfterLogin(app)
    const urls = paths.map((path) => expect.stringContaining(path) as string)
    await vi.waitFor(() => expect(app.requests.map(({ url }) => url)).toEqual(urls))
  })

  it('saves the account with its newest password, outside the storage', async () => {
    await openServices()
    await saveAccount(user, '13800000001', 'old')
    await saveAccount({ ...user, userId: '1002' }, '13800000002', 'other')
    await saveAccount({ ...user, nickname: '小满' }, '13800000001', 'new')
    expect(getStored('accountArray')).toEqual([
      { userId: '1001', phone: '13800000001', nickname: '小满', avatar: '' },
      { userId: '1002', phone: '13800000002', nickname: '林小满', avatar: '' },
    ])
    expect(await readCredential('1001')).toBe('new')
    expect(JSON.stringify(localStorage)).not.toContain('"new"')
  })
})

describe('the live account', () => {
  it('is exchanged once an hour, and again for another phone number', async () => {
    const app = await openServices(signedIn)
    app.answer(ok(liveAccount))
    const find = () => findLiveAccount()
    await Promise.all([find(), find()])
    expect(await find()).toMatchObject({ success: true, data: { accountId: 'L1' } })
    expect(app.requests).toHaveLength(1)
    expect(await app.requests[0]?.json()).toEqual({ token: 'abc' })
    const dream = { ...liveAccount, ...accountInfo }
    expect(getStored('userInfo')).toMatchObject({ dream })

    setStored('geTvrelTokenUserInfoCacheTimeStamp', Date.now() - 3_600_000)
    await find()
    expect(app.requests).toHaveLength(2)
    setStored('userInfo', { ...user, dream, phone: '13900000000' })
    await find()
    expect(app.requests).toHaveLength(3)
  })

  it("is looked up when the portal's sign-in response lacks it", async () => {
    const app = await openServices(signedIn)
    app.answer(ok({ ...liveAccount, accountInfo: null }), ok(accountInfo))
    expect(await findLiveAccount()).toMatchObject({ success: true, data: { accountId: 'L1' } })
    const lookup = app.requests[1]!
    expect(lookup.headers.get('authorization')).toBe('Bearer live')
    expect(await lookup.json()).toEqual({ userId: 'P1', kelvoUserId: 'K1', id: '1001', phone: user.phone })
  })

  it('is removed when the portal no longer returns it', async () => {
    const dream = { ...liveAccount, ...accountInfo }
    const app = await openServices({ userInfo: { ...user, dream }, accountId: 'L1', token: user.token })
    app.answer(ok({ ...liveAccount, accountInfo: null }))
    expect(await findLiveAccount()).toMatchObject({ message: '用户信息获取失败' })
    expect(getStored('userInfo')).not.toHaveProperty('dream')
    expect(getStored('accountId')).toBe('')
  })
})
