/*
 * Fills a new book with past withdrawals, cash register sales, transfers and purchases of fire
 * power, all dated back from the current time. Withdrawals go through the same withdraw and decide
 * as later ones, so the balance at the time of each request must cover it. That balance includes
 * sales derived from orders, so the orders have to exist before. The other entries are written
 * directly, without a check of the balance.
 */
import { day } from '../dates'
import { decide, withdrawalStates, type createBook, type Wallet, type WithdrawalState } from './book'

const { inReview, paid, failed, refused, putOff } = withdrawalStates

/** Earlier withdrawals of shops: days ago, amount in fen, and result. */
const withdrawals: [string, Wallet, number, number, WithdrawalState, string?][] = [
  ['501', 'sales', 71, 150_000, paid],
  ['501', 'sales', 48, 200_000, failed, '收款银行退回：账户名称与开户信息不符'],
  ['501', 'sales', 45, 200_000, paid],
  ['501', 'sales', 23, 80_000, refused, '收款账户正在变更，请在变更完成后重新申请'],
  ['501', 'sales', 0.1, 30_000, inReview],
  ['502', 'lunvar', 92, 50_000, paid],
  ['502', 'lunvar', 30, 20_000, refused, '提货券订单正在抽查，请于三个工作日后重新申请'],
  ['502', 'promotion', 12, 10_000, paid],
  ['502', 'lunvar', 2, 15_000, putOff, '结算资料待补充'],
  ['502', 'commission', 50, 12_000, paid],
  ['502', 'commission', 28, 8_000, refused, '收款银行卡状态异常，请联系发卡行后重新申请'],
  ['502', 'commission', 26, 8_000, paid],
  ['502', 'commission', 0.2, 5_000, inReview],
]

export function seedBook(book: ReturnType<typeof createBook>) {
  const now = Date.now()
  // Rows of one wallet run from old to new, as each request is checked against the ones before it.
  // The 200,000 that failed 48 days ago are free again after a day, so the request 45 days ago can
  // use them.
  for (const [shopId, wallet, ago, amount, state, reason] of withdrawals) {
    const at = now - ago * day
    const withdrawal = book.withdraw({ owner: shopId, wallet, amount, at })
    // A refused request stops the seeding, so a change to the table or the orders that leaves too
    // little money shows up at once.
    if (typeof withdrawal === 'string') throw new Error(`${shopId}, ${ago} days ago: ${withdrawal}`)
    // The result comes a day after the request. Postponed withdrawals get no end, so their money
    // stays frozen.
    if (state !== inReview) decide(withdrawal, state, reason, at + day)
  }

  for (const [ago, amount] of [
    [38, 126_500],
    [17, 98_040],
    [3, 143_210],
  ] as const)
    book.write({ owner: '501', wallet: 'register', kind: 'sale', amount, at: now - ago * day })

  const store = { owner: '502', wallet: 'funds' } as const
  // The mall has transferred the store's voucher income to its funds.
  const moved = { kind: 'transfer', at: now - 21 * day } as const
  book.write({ ...store, ...moved, amount: 70_000 })
  // The other half of the transfer: both amounts must match, or money would appear or vanish. The
  // wallet given here replaces the one from the store.
  book.write({ ...store, ...moved, wallet: 'lunvar', amount: -70_000 })

  // A shopper's purchases of fire power, one of them in a live room.
  for (const [ago, amount, rechargePortal] of [
    [41, 30_000, 2],
    [12, 100_000, 1],
    [3, 12_000, 2],
  ] as const)
    book.write({
      owner: 'L1001',
      wallet: 'firePower',
      kind: 'recharge',
      amount,
      rechargePortal,
      at: now - ago * day,
    })
}
