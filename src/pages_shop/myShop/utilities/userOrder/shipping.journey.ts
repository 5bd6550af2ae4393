import type { Journey } from '../../../../../tools/journeys/journey'

/** A merchant ships an order. */
export default {
  as: 'merchant',
  start: '/pages_shop/myShop/utilities/userOrder/all',
  steps: [
    { tap: '中通快递' },
    { tap: '选择物流公司', unless: '中通快递' },
    { fill: '请输入快递单号', with: 'ZT73120045' },
    { tap: '提交', risky: true },
    { tap: /^发货$/ },
  ],
  end: '更改物流',
  made: ({ orders }) =>
    orders.all.flatMap(({ shops }) => shops.flatMap(({ parcels }) => parcels.map(({ number }) => number))),
} satisfies Journey
