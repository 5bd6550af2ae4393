import type { Journey } from '../../../tools/journeys/journey'

/** A shopper confirms the receipt of an order. */
export default {
  as: 'shopper',
  start: '/pages_user/order/search?id=3',
  steps: [
    { tap: '确认收货', beside: '主动降噪头戴耳机' },
    { tap: /^确定$/, risky: true },
  ],
  made: ({ orders }) =>
    orders.all.flatMap(({ shops }) => shops.filter((shop) => shop.receivedAt).map(({ id }) => id)),
} satisfies Journey
