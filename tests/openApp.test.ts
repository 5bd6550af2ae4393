import { expect, it } from 'vitest'
import { notice } from '@/kit'
import { openApp } from './openApp'

it('closes an app with pending responses', async () => {
  const { flipSwitch, services, at } = await openApp('/pages/home', { as: 'shopper' })
  flipSwitch('每次回答慢 2 秒')
  services.$common.routerJump('/pages_goods/detail?id=7')
  await at('/pages_goods/detail')
})

it('does not deliver those responses to the next test', async () => {
  const { pass } = await openApp('/pages/subPackage/mine/setting/index', { as: 'shopper' })
  const notices = new Set<string>()
  for (let time = 0; time < 3000; time += 10) {
    await pass(10)
    notices.add(notice.kind)
  }
  expect([...notices]).toEqual(['none'])
})

it('settles after a reload in the middle of a request', async () => {
  const { services, reload, settle, requests } = await openApp('/pages_login/agree', { as: 'shopper' })
  void services.$http('/api/lost')
  await reload()
  await settle()
  expect(requests.map(({ path }) => path)).toContainEqual(expect.stringContaining('/api/lost'))
})

it('refuses unknown options', async () => {
  // Spread objects are not checked by the compiler.
  const renamed: object = { user: 'shopper' }
  await expect(openApp('/pages/home', { ...renamed })).rejects.toThrow('no option called "user"')
})

it('types only into fields', async () => {
  const { see, fill, page } = await openApp('/pages_login/index')
  await fill('请输入手机号', '13800000001')
  expect(page().querySelector('input')!.value).toBe('13800000001')
  await expect(fill(await see('忘记密码？'), '1')).rejects.toThrow('Nothing can be typed')
})
