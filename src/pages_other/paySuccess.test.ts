import { expect, it } from 'vitest'
import { openPage } from '@/kit'
import { openApp } from '../../tests/openApp'

it('announces the result of a payment, although the header shows no title', async () => {
  const { page, see } = await openApp('/pages_other/noNetwork', { as: 'shopper' })
  await openPage('/pages_other/paySuccess', 'navigateTo', { payt: 2, price: '29.90' })
  await see('支付成功')
  expect(page().getAttribute('aria-label')).toBe('支付成功')
  const headings = [...page().querySelectorAll('h1')].map(({ textContent }) => textContent)
  expect(headings).toEqual(['支付成功'])
})
