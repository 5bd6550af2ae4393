import { roomsOf } from '../../../backend/live/roomsOf'
import { payPassword } from '../../../backend/records/payPasswords'
import type { Journey } from '../../../tools/journeys/journey'

/** An anchor withdraws live income to the bank card. */
export default {
  as: 'merchant',
  start: '/pages_live_app/liveStreamIncome/liveStreamIncome',
  steps: [
    { fill: '请输入提现金额', with: '20' },
    { fill: '六位安全密码', with: payPassword },
    { tap: '确定', risky: true },
    { tap: /^提现$/, risky: true },
  ],
  end: '提现成功',
  made(world) {
    // Creates the initial live data, including earlier withdrawals.
    roomsOf(world)
    return world.book.withdrawals.flatMap(({ wallet, amount }) => (wallet === 'liveIncome' ? [amount] : []))
  },
  isAlwaysTested: true,
} satisfies Journey
