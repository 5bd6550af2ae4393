import { mealsOf } from '../../../backend/meal/mealsOf'
import { payPassword } from '../../../backend/records/payPasswords'
import type { Journey } from '../../../tools/journeys/journey'

/** A guest pays a bill with money stored at the restaurant. */
export default {
  as: 'shopper',
  start: '/pages_meal_coupon/home/payBill?shopId=7102',
  steps: [
    { fill: '安全密码', with: payPassword },
    { tap: '确定', risky: true },
    { choose: /^储值余额/ },
    { tap: '立即支付', risky: true },
    { fill: '请输入金额', with: '66' },
    { tap: '确认买单', risky: true },
    { on: '/pages_meal_coupon/payresult/error', tap: '我没有付款' },
    { tap: '重新支付' },
    { tap: '我没有付款' },
  ],
  end: '订单支付成功',
  made: (world) =>
    mealsOf(world).orders.flatMap(({ paidAt, amount, channel }) => (paidAt ? [[amount, channel]] : [])),
  isAlwaysTested: true,
} satisfies Journey
