import type { Journey } from '../../../tools/journeys/journey'

/** A shopper orders from the cart and pays at the bank. */
export default {
  as: 'shopper',
  start: '/pages/shopCart',
  steps: [
    { choose: /^选择五常稻花香大米/ },
    { tap: '结算 (1)' },
    { fill: '建议填写', with: '周五送到' },
    { tap: '立即购买', risky: true },
    { tap: '继续支付' },
    { choose: '银行卡快捷支付' },
    { tap: '去支付', risky: true },
    { framed: true, tap: '确认支付', risky: true },
    { on: '/pages_user/order/payH5', tap: '返回' },
    { tap: '查询结果' },
  ],
  end: '支付成功',
  made: ({ orders }) => orders.all.map(({ paidAt, note }) => [Boolean(paidAt), note]),
  isAlwaysTested: true,
} satisfies Journey
