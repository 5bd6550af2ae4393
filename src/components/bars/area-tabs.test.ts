import { expect, it } from 'vitest'
import { openApp } from '../../../tests/openApp'

it.each([
  { area: 'the restaurants', page: '/pages_meal_coupon/my/index', reloads: true },
  { area: 'the promotion market', page: '/pages_promotion/my', reloads: false },
])('a tap on the active tab of $area reloads its page: $reloads', async ({ page, reloads }) => {
  const app = await openApp(page, { as: 'shopper' })
  await app.settle()
  const before = app.page()
  await app.tap(document.querySelector('[aria-current=page]')!)
  await app.settle()
  expect(app.page() !== before).toBe(reloads)
  expect(app.stack()).toEqual([page])
})
