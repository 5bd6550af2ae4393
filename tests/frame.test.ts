import { expect, it } from 'vitest'
import { openApp } from './openApp'

it('opens a tab', async () => {
  const { tap, see, at } = await openApp('/pages/home')
  await see('即将开放')
  await tap('购物车')
  await see('还未登录哦,请先登录!')
  await tap('我的')
  await at('/pages/index')
  expect(1).toBe(1)
})
