import { afterEach, describe, expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { navigateBack, openPage, topPage } from '@/kit'
import { openServices } from '../../tests/openServices'
import { navigationOf } from './navigation'
import { createPageServices } from './services'
import { appConfig } from './settings'
import { getStored, setStored } from './stored'

const userInfo = {
  userId: '1001',
  token: 'a',
  phone: '',
  nickname: '',
  avatar: '',
  adManagement: '1' as const,
}

afterEach(() => void (appConfig.SDKVN = ''))

describe('routerJump', () => {
  it('opens one page for two quick taps, and reports when it has opened', async () => {
    const { $common, stack } = await openServices()
    const complete = vi.fn()
    $common.routerJump('/pages_goods/detail?id=7', 'navigateTo', { complete })
    $common.routerJump('/pages_goods/detail?id=7')
    await vi.waitFor(() => expect(complete).toHaveBeenCalledOnce())
    expect(stack()).toEqual(['/pages/home', '/pages_goods/detail?id=7'])
  })

  it('continues after a refused navigation', async () => {
    const { $common, stack } = await openServices()
    const complete = vi.fn()
    vi.spyOn(console, 'warn').mockImplementation(() => {})
    $common.routerJump('/pages/shopCart?tab=1', 'navigateTo', { complete })
    setStored('userInfo', userInfo)
    $common.routerJump('/pages/shopCart', 'navigateTo', { complete })
    await vi.waitFor(() => expect(complete).toHaveBeenCalledOnce())
    $common.routerJump('/pages_goods/detail')
    await vi.waitFor(() => expect(stack()).toHaveLength(2))
  })

  it.each([
    ['/pages_user/order/search?type=1', '/pages_user/order/search?type=1'],
    ['./order/search', '/pages_user/order/search'],
  ])('asks guests to sign in before %s and remembers the target', async (address, url) => {
    const { $common, notice, stack, pass } = await openServices({}, '/pages_user/index')
    $common.routerJump(address)
    await pass(1900)
    expect(notice()).toBe('还未登录哦,请先登录!')
    await pass(200)
    await vi.waitFor(() => expect(stack()).toEqual(['/pages_user/index', '/pages_login/index']))
    expect(getStored('sourceRouteObj')).toEqual({ type: 'navigateTo', url })
  })

  it('does not open login when the guest has gone elsewhere', async () => {
    const { $common, stack, pass } = await openServices()
    $common.routerJump('/pages_user/set')
    await pass(1000)
    await openPage('/pages_goods/detail')
    await pass(2000)
    expect(stack()).toEqual(['/pages/home', '/pages_goods/detail'])
  })

  it('blocks outdated versions, except for the tabs and login', async () => {
    const services = await openServices({ appVersonName: '4.3.0' })
    const { $common } = services
    expect($common.routerJump('/pages_login/agree')).toBeUndefined()
    appConfig.SDKVN = '4.2.35'
    expect($common.routerJump('/pages_goods/detail')).toBe('update')
    expect($common.routerJump('/pages_login/index?type=add')).toBeUndefined()
    const ofNativePage = createPageServices(services)
    expect(ofNativePage.$common.routerJump('/pages_goods/detail')).toBeUndefined()
  })
})

it('goes back to a page of the stack, or opens it', async () => {
  const { $common, stack } = await openServices()
  for (const address of ['/pages_a/list?id=1', '/pages_a/b', '/pages_a/c']) await openPage(address)
  $common.repages('/pages_a/list?id=2')
  await vi.waitFor(() => expect(topPage()?.address).toBe('/pages_a/list?id=1'))
  $common.repages('/pages_a/d')
  await vi.waitFor(() => expect(stack()).toEqual(['/pages/home', '/pages_a/list?id=1', '/pages_a/d']))
})

it('navigates for a covered page once the user is back, and not after it has closed', async () => {
  const { $common, stack } = await openServices()
  const page = (await openPage('/pages_a/form'))!
  const { routerJump, backOrHome } = navigationOf(page, $common)
  await openPage('/pages_a/notice')
  routerJump('/pages_a/result', 'redirectTo')
  await nextTick()
  expect(stack()).toEqual(['/pages/home', '/pages_a/form', '/pages_a/notice'])
  await navigateBack()
  await vi.waitFor(() => expect(stack()).toEqual(['/pages/home', '/pages_a/result']))
  backOrHome()
  await nextTick()
  expect(stack()).toEqual(['/pages/home', '/pages_a/result'])
})

it('leaves the only page for the home tab', async () => {
  const { $common, stack } = await openServices({}, '/pages_a/shared')
  $common.backOrHome()
  await vi.waitFor(() => expect(stack()).toEqual(['/pages/home']))
})
