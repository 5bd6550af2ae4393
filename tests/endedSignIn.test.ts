import { expect, it } from 'vitest'
import { openApp } from './openApp'

it('keeps what was typed while a person signs in again', async () => {
  const form = '/pages_other/address/add'
  const { fill, tap, see, at, pull, page, stack, services } = await openApp(form, { as: 'shopper' })
  await fill('请输入详细地址', '文三路 1 号')
  pull('让商城登录失效')
  await services.$http('/api/shopcart/getCartCount', 'POST')
  await at('/pages_login/index')

  await fill('请输入手机号', '13800000001')
  await fill('请输入密码', 'tavix123')
  await tap('同意协议')
  await tap('已阅读并同意')
  await tap(page().querySelector('.submit')!)
  await at(form)
  expect(stack()).toEqual([form])
  expect(await see('请输入详细地址')).toHaveProperty('value', '文三路 1 号')
})
