/*
 * Adds switches that play the other parties in the meal pages: buyers, reviewers, the accounting
 * and the clock. Each one changes the records of the given world in place and returns its label
 * with the number of records it changed, where it reports one.
 */
import type { World } from '../records/world'
import { addNote, addSwitches } from '../switches/page'
import { mealsOf } from './mealsOf'
import { accountOf } from './records'

const settle = (label: string, status: 'SUCCESS' | 'FAIL') => ({
  label,
  run(world: World) {
    const { offers, settle } = mealsOf(world)
    // The waiting offers are collected before the first is settled, so the count stays right while
    // their statuses change.
    const open = offers.filter((offer) => offer.status === 'WAIT')
    for (const offer of open) settle(offer, status)
    return `${label}：${open.length}笔`
  },
})

/** Transfers are reviewed by the platform first, then by its accounting. */
const review = (label: string, from: string[], to: string, usual?: string) => ({
  label,
  ask: usual && '原因',
  // A typed reason replaces the usual one. Steps without a usual reason clear what an earlier
  // refusal left.
  run(world: World, reason: string) {
    const found = mealsOf(world).transfers.filter(({ status }) => from.includes(status))
    for (const transfer of found) {
      const { user, restaurant, amount } = transfer
      const owner = accountOf(user, restaurant)
      transfer.status = to
      transfer.reason = usual ? reason || usual : ''
      // The wallet follows the status: arrival adds the amount, and a revocation writes the same
      // amount as a negative entry.
      if (to === 'FINANCE_PASS') world.book.write({ owner, wallet: 'mealIncome', kind: 'transfer', amount })
      if (to === 'FINANCE_REVOCATION')
        world.book.write({ owner, wallet: 'mealIncome', kind: 'revoked', amount: -amount })
    }
    return `${label}：${found.length}笔`
  },
})

/**
 * Accounting may pass or refuse a transfer from any of these stages. A passed transfer leaves the
 * list, so running the switch again does not credit it twice.
 */
const open = ['MIDDLE_REVIEW', 'MIDDLE_PASS', 'FINANCE_REVIEW']

addSwitches('餐券', [
  {
    label: '餐券发布锁定期结束',
    run(world) {
      const { orders } = mealsOf(world)
      for (const order of orders) order.publishable = true
    },
  },
  settle('有人买下发布的餐券', 'SUCCESS'),
  settle('发布的餐券无人购买，退回', 'FAIL'),
  {
    label: '餐券订单支付超时',
    run(world) {
      const { orders, cancel } = mealsOf(world)
      for (const order of orders) {
        // Orders that `cancel` does not accept keep their expiry time.
        if (!cancel(order)) continue
        order.expiresAt = Date.now()
      }
    },
  },
  review('餐券货款转账：中台审核通过', ['MIDDLE_REVIEW'], 'MIDDLE_PASS'),
  review('餐券货款转账：财务到账', open, 'FINANCE_PASS'),
  review('餐券货款转账：财务撤销到账', ['FINANCE_PASS'], 'FINANCE_REVOCATION', '汇款被银行退回'),
  review('餐券货款转账：驳回', open, 'FINANCE_REFUSE', '未查到这笔汇款，请核对凭证'),
])

addNote((world) => ({
  title: '餐券安全密码',
  rows: [...mealsOf(world).passwords.all].map(([{ nickname, phone }, { digits }]) => [
    nickname,
    phone,
    digits,
  ]),
}))
