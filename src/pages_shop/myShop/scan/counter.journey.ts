import type { Journey } from '../../../../tools/journeys/journey'

/** A customer pays at the counter. */
export default {
  as: 'merchant',
  start: '/pages_shop/myShop/scan/sellerRecord',
  steps: [
    { fill: '输入商品金额', with: '12.5' },
    { tap: '确认订单' },
    { choose: '微信收款' },
    { tap: '确认收款', risky: true },
    { tap: '重新收款' },
    { fill: '二维码内容', with: () => '134567890123456789' },
    { tap: /^确定$/, risky: true },
  ],
  end: '订单收款成功',
  made: ({ orders }) =>
    orders.all
      .filter(({ offline, paidAt }) => offline && paidAt)
      .map(({ note, shops }) => [note, shops[0]!.lines[0]!.price]),
} satisfies Journey
