import type { Journey } from '../../../../../tools/journeys/journey'

/** A merchant withdraws money to the shop's bank account. */
export default {
  as: 'merchant',
  start: '/pages_shop/myShop/utilities/integral/withdraw?walletType=ORDINARY',
  steps: [
    { fill: '请输入提取货款金额', with: '100' },
    { tap: /^确认$/ },
    { tap: '确认提取货款', risky: true },
  ],
  end: '货款提现申请成功',
  made: ({ book }) => book.withdrawals.map(({ amount }) => amount),
  isAlwaysTested: true,
} satisfies Journey
