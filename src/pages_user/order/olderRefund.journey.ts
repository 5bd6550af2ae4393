import type { Journey } from '../../../tools/journeys/journey'

/** A buyer requests a refund for an order that predates after-sales cases. */
export default {
  as: 'shopper',
  start: '/pages_user/order/search?id=2',
  steps: [
    { tap: '多拍,拍错,不想要', beside: '请选择申请原因' },
    { tap: '请选择申请原因' },
    { fill: '请输入联系手机号码', with: '13800000001' },
    { fill: '请填写详细描述', with: '买错了颜色' },
    { on: '/pages_user/order/refund', tap: '提交', risky: true },
    { tap: '退款', on: '/pages_user/order/userDetail' },
    { tap: /白蜡木餐椅/ },
  ],
  end: '退款申请已提交',
  made: ({ orders }) =>
    orders.all.flatMap(({ shops }) =>
      shops.flatMap(({ refundWish }) => (refundWish ? [refundWish.details] : [])),
    ),
  needsKeys: true,
} satisfies Journey
