import type { Journey } from '../../tools/journeys/journey'

/** A viewer buys goods from the shelf of a replay and pays at the bank. */
export default {
  as: 'shopper',
  start: '/pages_live_wx/backlive?roomNo=880111',
  steps: [
    { choose: '银行卡快捷支付' },
    { tap: '去支付', risky: true },
    { framed: true, tap: '确认支付', risky: true },
    { on: '/pages_user/order/payH5', tap: '返回' },
    { tap: '查询结果' },
    { tap: /(立即|继续)支付/, risky: true },
    { tap: '立即抢购', risky: true },
    { tap: /^商品$/ },
  ],
  end: '支付成功',
  made: ({ orders }) =>
    orders.all.filter(({ roomNo }) => roomNo === '880111').map(({ paidAt }) => Boolean(paidAt)),
} satisfies Journey
