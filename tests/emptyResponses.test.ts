import { expect, it } from 'vitest'
import { openPaths } from '@/common/api/openPaths'
import { openApp } from './openApp'

/** Returns the text of a page when the given request succeeds with the given data. */
async function textWith(data: object | null, address: string, request: string, as: string) {
  const { settle, page } = await openApp(address, {
    as,
    answers: async (answer, path) =>
      path.endsWith(request) ? Response.json({ code: 200, success: true, data, message: '' }) : answer,
  })
  await settle()
  return page().textContent
}

it.each([
  ['/pages_service/account/index', openPaths.myShop.queryServiceAccount, 'merchant', '可提现余额0.00'],
  ['/pages_service/account/moveOut', openPaths.myShop.queryServiceAccount, 'merchant', '当前账户余额0元'],
  ['/pages_shop/myShop/utilities/integral/withdraw', 'wallet/balance', 'merchant', '提取金额'],
  ['/pages_my_sales/purchasePendingOrder', 'purchase/query/statistics', 'promoter', '0待进货订单'],
  ['/pages_shop/myShop/utilities/integral/index', 'wallet/balance', 'merchant', '（元）0.00'],
  ['/pages_shop/myShop/utilities/integral/paymentList', 'shop/wallets', 'merchant', '暂无可提取的货款'],
  ['/pages_shop/myShop/utilities/integral/list', 'point-wallet/list', 'merchant', '暂无可提取的货款'],
  ['/pages_promotion/transferOut/index', 'selectWalletInfo', 'promoter', '货款余额(元)0.00'],
  ['/pages_promotion/salesDetail/index', 'selectRecently', 'promoter', '发布的商品售出后'],
  ['/pages_live_app/liveStreamIncome/liveStreamIncome', 'sumEarningsBalance', 'merchant', '可提现收入¥0.00'],
  ['/pages_live_app/wallet/wallet', 'wallet/balance', 'shopper', '0火力值'],
  ['/pages/subPackage/mine/countyCoupon', openPaths.vouchers.queryVoucherBalance, 'shopper', '0.00'],
  ['/pages_user/order/search', 'listYmOrderNew', 'shopper', '还没有订单'],
  ['/pages_meal_coupon/home/shopPhotos?shopId=1', 'queryAlbum/1', 'shopper', '暂无'],
])('%s shows 0 or nothing when %s succeeds without data', async (address, request, as, text) => {
  expect(await textWith(null, address, request, as)).toContain(text)
})

it('does not load forever when the shown part of a record is missing', async () => {
  const address = '/pages_promotion/thirdStore/detail?id=1'
  expect(await textWith({}, address, 'actingStorageDetail', 'promoter')).toContain('查询失败')
})
