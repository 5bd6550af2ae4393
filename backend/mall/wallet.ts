import type {
  AccountTransfer,
  PaymentWallet,
  TransferWallet,
  WalletBalance,
  WalletRecord,
  WalletType,
} from '../../src/common/api/wallet'
import { openPaths } from '../../src/common/api/openPaths'
import { accepts, count, id, matches, money, oneOf, optional } from '../accepts'
import { day, timeText } from '../dates'
import { yuan } from '../money'
import { balanceOf, isWithdrawal, withdrawalStates, type Entry, type Wallet } from '../records/book'
import {
  type Call,
  form,
  json,
  listPage,
  mall,
  mall2,
  ok,
  once,
  recordsPage,
  refuse,
  signedIn,
} from '../servers'

/** The money of the user's shop: its accounts and withdrawals. */

const wallets: Record<WalletType, Wallet[]> = {
  ORDINARY: ['sales'],
  GENET: ['register'],
  SCORECARD: ['lunvar', 'promotion'],
}
/** The general wallet has no name. */
const names: Partial<Record<Wallet, string>> = {
  register: '好收银',
  lunvar: '农产品Lunvar提货券',
  promotion: '农产品促销提货券',
}

const shopOf = (c: Call) => c.var.world.shops.ofOwner(c.var.user.userId)
/** Users without a shop have no entries. */
const entriesOf = (c: Call, ...of: Wallet[]) => c.var.world.book.of(shopOf(c)?.id ?? '', ...of)

function balances(entries: Entry[]): WalletBalance {
  const { available, held, frozen } = balanceOf(entries)
  return { availableBalance: yuan(available), vorBalance: yuan(held), extractBalance: yuan(frozen) }
}

const isPaid = (entry: Entry) => !isWithdrawal(entry) || entry.state === withdrawalStates.paid

/** Codes for kinds of entries. All others have 8 for quick sales, or 1. */
const types: Partial<Record<Entry['kind'], number>> = {
  refund: 7,
  purchase: 6,
  purchaseRefund: 10,
  transfer: 11,
}

/** The log uses another field for the amount than the list of withdrawals. */
const recordOf =
  (c: Call, isLog = false) =>
  (entry: Entry): WalletRecord => {
    const { id, kind, amount, shopOrder, supplierId, wallet, at } = entry
    const withdrawal = isWithdrawal(entry) && {
      payStatus: entry.state,
      withdrawRemark: entry.reason,
      totalAmount: yuan(-amount),
      commission: yuan(0),
    }
    const money = yuan(Math.abs(amount))
    return {
      id,
      orderId: shopOrder?.id ?? id,
      oderId: shopOrder?.serialNumber,
      platformName: names[wallet] ?? c.var.world.shops.byId(supplierId)?.name,
      types: types[kind] ?? (shopOrder?.kind === 8 ? 8 : 1),
      walletType: shopOrder?.kind === 7 ? 5 : undefined,
      createTime: timeText(at),
      ...(isLog ? { serialBalance: money, payStatus: 1 } : { balance: money, ...withdrawal }),
    }
  }

/** Entries between two times, which are separated by a space or a "T". */
const within = (entries: Entry[], from = '', to = '') =>
  entries.filter(({ at }) => {
    const time = timeText(at)
    return (!from || time >= from.replace('T', ' ')) && (!to || time <= to.replace('T', ' '))
  })

const typeOf = (type: string | undefined) => wallets[type as WalletType] ?? wallets.ORDINARY
const income = (entries: Entry[]) => entries.filter(({ amount }) => amount > 0)
/** Uses the time of payment, not of the request. */
const spent = (entries: Entry[]) =>
  entries
    .filter((entry) => entry.amount < 0 && isPaid(entry))
    .map((entry) => ({ ...entry, at: (isWithdrawal(entry) && entry.endedAt) || entry.at }))
    .sort((a, b) => b.at - a.at)

const paging = { pageNo: count, pageSize: count }
const shopWallet = oneOf('ORDINARY', 'GENET')
/** Dates of the general lists contain a "T", those of the lists of vouchers a space. */
const date = matches(/^(\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d)?$/)
const voucherDate = matches(/^(\d{4}-\d\d-\d\d \d\d:\d\d:\d\d)?$/)

mall.post('/api/vrelOrder/shop/wallet/balance', json, signedIn, accepts({ type: shopWallet }), (c) =>
  ok(c, balances(entriesOf(c, ...typeOf(form(c).type)))),
)

/** Requests, or what has left the account. */
const withdrawalFields = accepts({
  ...paging,
  type: shopWallet,
  status: optional(oneOf(1)),
  applyStateDate: optional(date),
  applyEndDate: optional(date),
  toTheAccountStateDate: optional(date),
  toTheAccountEndDate: optional(date),
})
mall.post('/api/vrelOrder/pageShopWithdrawParam', json, signedIn, withdrawalFields, (c) => {
  const sent = form(c)
  const entries = entriesOf(c, ...typeOf(sent.type))
  const found =
    Number(sent.status) === 1
      ? within(spent(entries), sent.toTheAccountStateDate, sent.toTheAccountEndDate)
      : within(entries.filter(isWithdrawal), sent.applyStateDate, sent.applyEndDate)
  return ok(c, recordsPage(found.map(recordOf(c)), sent.pageNo, sent.pageSize))
})

const incomeFields = accepts({
  ...paging,
  walletType: shopWallet,
  type: oneOf(1),
  stateDate: date,
  endDate: date,
})
mall.post('/api/vrelOrder/pageShopWalletLogParam', json, signedIn, incomeFields, (c) => {
  const { walletType, stateDate, endDate, pageNo, pageSize } = form(c)
  const found = within(income(entriesOf(c, ...typeOf(walletType))), stateDate, endDate)
  return ok(c, recordsPage(found.map(recordOf(c, true)), pageNo, pageSize))
})

/** These requests return only the rows of a page. */
function rows(c: Call, entries: Entry[], isLog = false) {
  const { pageNo, pageSize } = form(c)
  return ok(c, listPage(entries, pageNo, pageSize).list.map(recordOf(c, isLog)))
}

mall.post('/api/mobile/point-wallet/get', json, signedIn, (c) =>
  ok(c, balances(entriesOf(c, ...wallets.SCORECARD))),
)
const voucherFields = accepts({ ...paging, applyStartDate: voucherDate, applyEndDate: voucherDate })
mall.post('/api/mobile/point-wallet-withdrawal/page', json, signedIn, voucherFields, (c) => {
  const { applyStartDate, applyEndDate } = form(c)
  return rows(
    c,
    within(entriesOf(c, ...wallets.SCORECARD).filter(isWithdrawal), applyStartDate, applyEndDate),
  )
})

const logFields = accepts({ ...paging, type: oneOf(1, 2), startDate: voucherDate, endDate: voucherDate })
for (const [path, of] of [
  ['/api/mobile/point-wallet-log/page', wallets.SCORECARD],
  ['/api/mobile/payment-wallet-log/page', ['funds']],
] as [string, Wallet[]][])
  mall.post(path, json, signedIn, logFields, (c) => {
    const { type, startDate, endDate } = form(c)
    const entries = entriesOf(c, ...of)
    return rows(c, within(Number(type) === 2 ? spent(entries) : income(entries), startDate, endDate), true)
  })

mall.post('/api/mobile/payment-wallet/get', json, signedIn, (c) => {
  const entries = entriesOf(c, 'funds')
  const suppliers = [...new Set([undefined, ...entries.map(({ supplierId }) => supplierId)])]
  return ok<PaymentWallet>(c, {
    totalAmount: yuan(balanceOf(entries).available),
    shopWalletList: suppliers.map((supplier) => ({
      platformName: c.var.world.shops.byId(supplier)?.name,
      availableBalance: yuan(
        balanceOf(entries.filter(({ supplierId }) => supplierId === supplier)).available,
      ),
    })),
  })
})

/** A shop's wallets by id, without those that were never used. */
const listed = (c: Call, of: Wallet[]) =>
  of.flatMap((wallet): TransferWallet[] => {
    const entries = entriesOf(c, wallet)
    const { available, total } = balanceOf(entries)
    if (!entries.length) return []
    return [
      {
        id: wallet,
        platformName: names[wallet],
        availableBalance: yuan(available),
        walletTotalNumber: yuan(total),
      },
    ]
  })
mall.post('/api/vrelOrder/shop/wallets', json, signedIn, (c) => ok(c, listed(c, ['sales', 'register'])))
mall.post('/api/mobile/platform/point-wallet/list', json, signedIn, (c) =>
  ok(c, listed(c, wallets.SCORECARD)),
)

/** Withdraws money to the shop's bank card, after a review by the mall. */
function withdraw(c: Call, wallet: Wallet | undefined, money: unknown) {
  const { user, world } = c.var
  const shop = shopOf(c)
  if (!shop) return refuse(c, '您还没有店铺')
  if (!world.corporateCards.of(user)) return refuse(c, '您还未绑定银行卡，暂不可提现')
  if (!wallet) return refuse(c, '账户不存在')
  // Removes rounding errors, but keeps fractions of a fen: 12.345 yuan must be refused.
  const amount = Number((Number(money) * 100).toFixed(6))
  const withdrawal = world.book.withdraw({ owner: shop.id, wallet, amount })
  return typeof withdrawal === 'string' ? refuse(c, withdrawal) : ok(c, null, '申请提交成功，请等待审核')
}
const chosen = (of: Wallet[], id: unknown) => of.find((wallet) => wallet === id)

mall.post(
  '/api/vrelOrder/shopWalletWithdrawal',
  json,
  signedIn,
  accepts<{ money: number; type: WalletType }>({ money, type: oneOf('ORDINARY', 'GENET', 'SCORECARD') }),
  once,
  (c) => withdraw(c, typeOf(form(c).type)[0], form(c).money),
)
mall.post(
  '/api/vrelOrder/shop/wallet/withdraw',
  json,
  signedIn,
  accepts<{ money: number; walletId: string }>({ money, walletId: id }),
  once,
  (c) => withdraw(c, chosen(['sales', 'register'], form(c).walletId), form(c).money),
)
mall.post(
  '/api/mobile/point-wallet/withdrawal',
  json,
  signedIn,
  accepts<{ money: number; id: string }>({ money, id }),
  once,
  (c) => withdraw(c, chosen(wallets.SCORECARD, form(c).id), form(c).money),
)

/** The service account is another view of the shop's sales for money. */
mall2.post(openPaths.myShop.queryServiceAccount, signedIn, (c) => ok(c, balances(entriesOf(c, 'sales'))))
mall.post('/api/vrelOrder/updateShopTXMoney', signedIn, accepts<{ money: number }>({ money }), once, (c) =>
  withdraw(c, 'sales', form(c).money),
)

/** "20260520" */
const dateIn = (text: string) => text.replace(/(\d{4})(\d\d)(\d\d)/, '$1-$2-$3')

const compactDay = matches(/^(\d{8})?$/)
const transferFields = accepts<
  Record<'pageNum' | 'pageSize' | 'type' | 'days' | 'beginDate' | 'endDate', string>
>({
  pageNum: count,
  pageSize: count,
  type: oneOf(2),
  days: oneOf(30, ''),
  beginDate: compactDay,
  endDate: compactDay,
})

mall2.post('/api/vrelOrder/queryShopOrderListCopy', signedIn, transferFields, (c) => {
  const { days, beginDate = '', endDate = '', pageNum, pageSize } = form(c)
  const entries = entriesOf(c, 'sales')
  const from = days ? timeText(Date.now() - Number(days) * day) : beginDate && `${dateIn(beginDate)} 00:00:00`
  const kept = entries.filter((entry) => isWithdrawal(entry) && (isPaid(entry) || !entry.endedAt))
  const found = within(kept, from, endDate && `${dateIn(endDate)} 23:59:59`)
  const transfers = found.map(({ id, amount, at }): AccountTransfer => ({
    id,
    balance: yuan(-amount),
    create_time: timeText(at),
    afterChangeBalance: yuan(balanceOf(entries, at).available),
  }))
  return ok(c, listPage(transfers, pageNum, pageSize))
})
