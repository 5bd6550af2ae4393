import { expect, it } from 'vitest'
import { emitPageEvent, notice, topPage } from '@/kit'
import { openPaths } from '@/common/api/openPaths'
import { openApp } from './openApp'
import { openOrderPage } from './openOrderPage'
import { orderDataOf } from './orderDataOf'

/**
 * A request whose response was lost may have spent the balance. Its result must be found when the user tries again,
 * although the page shows the new balance, which no longer covers the amount.
 */

const wallets = '/pages_shop/myShop/utilities/integral'

it.each([
  [`${wallets}/withdraw?walletType=ORDINARY`, '/shopWalletWithdrawal', ['全部提取', '确认', '确认提取货款']],
  [`${wallets}/paymentList`, '/shop/wallet/withdraw', ['转出', '确认转出']],
  ['/pages_service/account/moveOut', '/updateShopTXMoney', ['全部转出', '确定']],
])('finds the withdrawal of a whole balance at %s', async (page, path, steps) => {
  const { tap, lose, settle, backend, pass } = await openApp(page, { as: 'merchant' })
  const { withdrawals } = backend.book
  const before = withdrawals.length
  lose(path)
  for (const step of steps) await tap(step)
  await settle()
  emitPageEvent(topPage()!, 'show')
  await settle()
  await tap(/^确认(提取货款|转出)$/)
  await pass(1000)
  expect(notice.text).not.toMatch(/有误|不足|应小于/)
  expect(withdrawals).toHaveLength(before + 1)
})

it('finds an order that has used up the vouchers', async () => {
  const goods = orderDataOf({ '提货券专享 土鸡蛋': 1 }, { productType: 1 })
  const { tap, lose, settle, placed } = await openOrderPage(goods, '?isPubGoods=1&productType=1')
  await tap('使用农产品促销提货券')
  await settle()
  lose(openPaths.orders.createMemberOrder)
  await tap('立即购买')
  await settle()
  emitPageEvent(topPage()!, 'show')
  await settle()
  await tap('立即购买')
  await settle()
  expect(notice.text).not.toBe('请选择提货劵')
  expect(placed()).toHaveLength(1)
})
