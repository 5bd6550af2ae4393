import { mealsOf } from '../../../backend/meal/mealsOf'
import type { Journey } from '../../../tools/journeys/journey'

/** A guest pays a bill with Alipay. */
export default {
  as: 'shopper',
  start: '/pages_meal_coupon/home/payBill?shopId=7103',
  steps: [
    { tap: /^支付$/, risky: true },
    { choose: '支付宝' },
    { tap: '立即支付', risky: true },
    { fill: '请输入金额', with: '88' },
    { tap: '确认买单', risky: true },
    { on: '/pages_meal_coupon/payresult/error', tap: '我没有付款' },
    { tap: '重新支付' },
    { tap: '查询结果' },
    { tap: '我没有付款' },
  ],
  end: '订单支付成功',
  made: (world) =>
    mealsOf(world).orders.flatMap(({ paidAt, amount, channel }) => (paidAt ? [[amount, channel]] : [])),
} satisfies Journey
