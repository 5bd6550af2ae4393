import type { Journey } from '../../../../tools/journeys/journey'

/** Buys fire power in the wallet. */
export default {
  as: 'shopper',
  start: '/pages_live_app/wallet/recharge/recharge',
  steps: [
    { tap: /^支付$/, risky: true },
    { choose: /^支付宝/ },
    { tap: '去支付', risky: true },
    { tap: /^立即充值/, risky: true },
  ],
  end: '充值成功!',
  made: ({ book }) =>
    book.of('L1001', 'firePower').flatMap(({ kind, amount }) => (kind === 'recharge' ? [amount] : [])),
  isAlwaysTested: true,
} satisfies Journey
