import type { Journey } from '../../../../../tools/journeys/journey'

/** A merchant accepts one of two refunds. */
export default {
  as: 'merchant',
  start: '/pages_shop/myShop/utilities/userOrder/all',
  steps: [
    { tap: /^确[定认]$/, risky: true },
    { on: '/pages_shop/myShop/utilities/userOrder/applyRefund', tap: '同意' },
    { on: '/pages_shop/myShop/utilities/userOrder/all', tap: '同意', beside: '高山蓝莓' },
  ],
  made: ({ orders }) =>
    orders.all.flatMap(({ shops }) =>
      shops.flatMap(({ lines }) => lines.filter((line) => line.refundedAt).map(({ number }) => number)),
    ),
  needsKeys: true,
} satisfies Journey
