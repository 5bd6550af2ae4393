import { mealsOf } from '../../../backend/meal/mealsOf'
import { payPassword } from '../../../backend/records/payPasswords'
import type { Journey } from '../../../tools/journeys/journey'

/** Withdraws the income from sold coupons to the bank card. */
export default {
  as: 'shopper',
  start: '/pages_meal_coupon/account/paymentWithdraw',
  steps: [
    { fill: '安全密码', with: payPassword },
    { tap: '确定', risky: true },
    { tap: '提取粤点轩的货款' },
    { fill: '请输入提取金额', with: '120' },
    { tap: /^提取$/, unless: '确认提取', risky: true },
  ],
  end: '恭喜您，提取成功!',
  made(world) {
    // Creates the restaurants' initial data, including earlier withdrawals.
    mealsOf(world)
    return world.book.withdrawals.map(({ amount, owner }) => [amount, owner])
  },
  isAlwaysTested: true,
} satisfies Journey
