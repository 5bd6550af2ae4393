import type { Journey } from '../../../../tools/journeys/journey'

/** A store buys from a supplier, with money that it has remitted before. */
export default {
  as: 'franchise',
  start: '/pages_shop/myShop/shopCart/index?productType=2',
  steps: [
    { choose: /^选择zev草本养生茶/ },
    { tap: '结算 (1)' },
    { fill: '建议填写', with: '周五送到' },
    { tap: '立即购买', risky: true },
    { tap: '继续支付' },
    { choose: '货款余额' },
    { choose: '支付宝', unless: '货款余额' },
    { tap: '去支付', risky: true },
  ],
  end: '支付成功',
  made: ({ orders }) => orders.all.map(({ paidAt, note }) => [Boolean(paidAt), note]),
} satisfies Journey
