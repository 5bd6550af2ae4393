import type { Road } from '../../tools/mishaps/road'

/** Somebody buys goods off the shelf of a shared live room, and pays at the bank. */
export default {
  as: 'shopper',
  start: '/pages_live_wx/index?roomNo=880101',
  steps: [
    { choose: '银行卡快捷支付' },
    { tap: '去支付', risky: true },
    { framed: true, tap: '确认支付', risky: true },
    { on: '/pages_user/order/payH5', tap: '返回' },
    { tap: '查询结果' },
    { tap: /(立即|继续)支付/, risky: true },
    { tap: '立即购买', risky: true },
    { tap: /^花牛苹果$/ },
    { tap: /^商品$/ },
  ],
  end: '支付成功',
  made: ({ orders }) =>
    orders.all.filter(({ roomNo }) => roomNo === '880101').map(({ paidAt }) => Boolean(paidAt)),
} satisfies Road
