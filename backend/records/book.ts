import { day, workdaysAfter } from '../dates'
import type { createShops, Shop } from './catalogue/shops'
import {
  isMemberOrder,
  isQuickSale,
  linesOf,
  paidFor,
  type Order,
  type OrderLine,
  type ShopOrder,
} from './order'
import type { createOrders } from './orders'
import type { createStoreInvitations } from './storeInvitations'
import { voucherKinds, type VoucherKind } from './vouchers'

/**
 * The money of the shops: one book, of which every balance is a sum. All amounts are in fen.
 *
 * What orders bring and take is read from the orders: nobody writes it down a second time. Another area writes what
 * it alone knows, such as a remittance that has been accepted:
 *
 *   world.book.write({ shopId: '502', wallet: 'funds', kind: 'remittance', amount: 50_000 })
 *
 * A new sort of money is a new `Wallet`, a new reason a new `kind`. It is taken out through `withdraw`, played by the
 * switches of the bank, and shown by `book.of(shopId, 'sales')` with `balanceOf` these entries.
 */
export interface Entry {
  id: string
  shopId: string
  wallet: Wallet
  kind: 'sale' | 'refund' | 'purchase' | 'purchaseRefund' | 'remittance' | 'transfer' | 'withdrawal'
  /** Above 0 it came in, below 0 it went out. */
  amount: number
  at: number
  /** From when the shop can use it, if not at once. */
  freeAt?: number
  /** The only supplier whom these funds pay. */
  supplierId?: string
  /** What it is about. */
  order?: Order
  shopOrder?: ShopOrder
}

/**
 * What buyers have paid in money; what the cash register of a partner has taken; what the mall owes a franchise store
 * for vouchers of the two kinds, and for the sales of shops that it has invited; and funds that only pay for purchases.
 */
export type Wallet = 'sales' | 'register' | 'lunvar' | 'promotion' | 'commission' | 'funds'

/**
 * -1 in review, 0 with the bank, 106 put off: until then the money is frozen. 1 paid; 2 failed, 3 too little money
 * and 102 refused: it is the shop's again.
 */
export type WithdrawalState = -1 | 0 | 1 | 2 | 3 | 102 | 106

export interface Withdrawal extends Entry {
  state: WithdrawalState
  /** Why it was refused, or has failed. */
  reason: string
  /** Since when it has been paid or given up. */
  endedAt?: number
  /** By which a repeated request finds it. */
  key?: string
}

/** What the mall pays a shop for the vouchers that it has taken. */
const voucherShare = 0.9
/** For that long the mall keeps it. */
const voucherWorkdays = 7
/** What a store earns by each sale of a shop that it has invited, and for how many days the mall keeps it. */
export const commissionShare = 0.05
const commissionDays = 7
/** By which a store pays from its funds. */
export const fundsChannel = 104

const sum = (entries: Entry[]) => entries.reduce((total, { amount }) => total + amount, 0)
const isWithdrawal = (entry: Entry): entry is Withdrawal => entry.kind === 'withdrawal'
const isOpen = (entry: Entry, at: number) =>
  isWithdrawal(entry) && (entry.endedAt === undefined || entry.endedAt > at)
/** A withdrawal that came to nothing has cost nothing. */
const counts = (entry: Entry, at: number) =>
  entry.at <= at && (!isWithdrawal(entry) || entry.state === 1 || isOpen(entry, at))

/** What entries come to, now or at an earlier time. */
export function balanceOf(entries: Entry[], at = Date.now()) {
  const counted = entries.filter((entry) => counts(entry, at))
  const held = sum(counted.filter(({ freeAt = 0 }) => freeAt > at))
  const total = sum(counted.filter((entry) => !isOpen(entry, at)))
  const left = sum(counted)
  return { available: left - held, held, frozen: total - left, total }
}

interface Records {
  orders: ReturnType<typeof createOrders>
  shops: ReturnType<typeof createShops>
  storeInvitations: ReturnType<typeof createStoreInvitations>
}

export function createBook({ orders, shops, storeInvitations }: Records) {
  const written: Entry[] = []
  const withdrawals: Withdrawal[] = []
  let last = 990_000
  const nextId = () => String(++last)

  /** Everything that has come in and gone out, the newest first. */
  function of(shopId: string, ...wallets: Wallet[]) {
    const shop = shops.byId(shopId)
    if (!shop) return []
    const own = [...written, ...withdrawals].filter((entry) => entry.shopId === shopId)
    return [...own, ...salesOf(shop, orders.all, storeInvitations), ...purchasesOf(shop, orders.all, own)]
      .filter(({ wallet }) => !wallets.length || wallets.includes(wallet))
      .sort((a, b) => b.at - a.at)
  }

  function write(entry: Omit<Entry, 'id' | 'at'> & { at?: number }) {
    written.push({ id: nextId(), at: Date.now(), ...entry })
  }

  return {
    of,
    write,
    /** What a store can pay a supplier with: funds for everybody, and those for him alone. */
    fundsFor(shopId: string | undefined, supplierId: string) {
      const funds = shopId ? of(shopId, 'funds') : []
      const tiedTo = (supplier?: string) =>
        balanceOf(funds.filter((entry) => entry.supplierId === supplier)).available
      return { platform: tiedTo(), supplier: tiedTo(supplierId) }
    },

    /** All shops', in the order in which they were asked for. */
    withdrawals,
    /** A shop wants its money on its bank card. A text refuses it. */
    withdraw(wish: Pick<Withdrawal, 'shopId' | 'wallet' | 'amount' | 'key'> & { at?: number }) {
      const { shopId, wallet, amount, key, at = Date.now() } = wish
      const before = withdrawals.find((each) => key && each.key === key && each.shopId === shopId)
      if (before) return before
      if (!(Number.isInteger(amount) && amount > 0)) return '提取金额有误'
      if (amount > balanceOf(of(shopId, wallet), at).available) return '可提取余额不足'
      const withdrawal: Withdrawal = {
        id: nextId(),
        shopId,
        wallet,
        kind: 'withdrawal',
        amount: -amount,
        at,
        state: -1,
        reason: '',
        key,
      }
      withdrawals.push(withdrawal)
      return withdrawal
    },
  }
}

/** The bank or the mall moves a withdrawal on. Answers whether that was still to be decided. */
export function decide(withdrawal: Withdrawal, state: WithdrawalState, reason = '', at = Date.now()) {
  if (withdrawal.endedAt) return false
  withdrawal.state = state
  withdrawal.reason = reason
  if (state > 0 && state !== 106) withdrawal.endedAt = at
  return true
}

/** Money is on its card by the next working day, unless somebody has put it off. */
export const isDue = ({ state, at, endedAt }: Withdrawal, now: number) =>
  !endedAt && state !== 106 && workdaysAfter(at, 1) <= now

/** Lines that were refunded, together with those of the same moment. */
const refundsOf = (lines: OrderLine[]) =>
  [...new Set(lines.map(({ refundedAt }) => refundedAt))].flatMap((at) =>
    at ? [{ at, lines: lines.filter(({ refundedAt }) => refundedAt === at) }] : [],
  )

/** What lines bring a shop, where it goes, and until when the mall keeps it. */
interface Earning {
  wallet: Wallet
  amount: number
  freeAt: number
}

/** A share of every line, each rounded by itself: so a refund takes back what its lines have brought. */
const shareOf = (lines: OrderLine[], kind: 'cash' | VoucherKind, share: number) =>
  lines.reduce((total, { paid }) => total + Math.round(paid[kind] * share), 0)

/** What the mall pays for the vouchers that lines have brought. */
export const voucherIncome = (lines: OrderLine[], kinds = voucherKinds) =>
  kinds.reduce((total, kind) => total + shareOf(lines, kind, voucherShare), 0)

function earnings(shop: Shop, lines: OrderLine[], receivedAt: number, freight: number): Earning[] {
  const ofVouchers = (kind: VoucherKind) => ({
    wallet: shop.storeType === 2 ? kind : ('sales' as const),
    amount: voucherIncome(lines, [kind]),
    freeAt: workdaysAfter(receivedAt, voucherWorkdays),
  })
  const money = { wallet: 'sales' as const, amount: paidFor(lines).cash + freight, freeAt: receivedAt }
  return [money, ofVouchers('lunvar'), ofVouchers('promotion')]
}

const commission = (lines: OrderLine[], receivedAt: number): Earning[] => [
  {
    wallet: 'commission',
    amount: shareOf(lines, 'cash', commissionShare),
    freeAt: receivedAt + commissionDays * day,
  },
]

/** What a salesperson sells brings its money to his store, which buys the goods in from their maker. */
export const isSoldBy = (shop: Shop, order: Order, { shopId }: ShopOrder) =>
  isQuickSale(order) ? order.salesman?.inviterId === shop.ownerId : shopId === shop.id

/** A sale brings money once the buyer has his goods; a later refund takes it back. */
function salesOf(shop: Shop, orders: Order[], { isBound }: Records['storeInvitations']) {
  const entries: Entry[] = []
  for (const order of orders)
    for (const shopOrder of order.shops) {
      const { receivedAt, lines, shopId } = shopOrder
      if (!order.paidAt || !receivedAt) continue
      const isOwn = isSoldBy(shop, order, shopOrder)
      const isInvited = isMemberOrder(order) && !order.offline && isBound(shop.id, shopId, receivedAt)
      if (!isOwn && !isInvited) continue
      const sold = lines.filter(({ refundedAt = Infinity }) => refundedAt > receivedAt)
      const before = entries.length
      const add = (kind: 'sale' | 'refund', at: number, about: OrderLine[]) => {
        // Who sends the parcels is paid for them, and keeps that.
        const freight = kind === 'sale' ? order.freight : 0
        const earned = isOwn ? earnings(shop, about, receivedAt, freight) : commission(about, receivedAt)
        for (const { wallet, amount, freeAt } of earned.filter((each) => each.amount))
          entries.push({
            id: `${shopOrder.id}${entries.length - before}`,
            shopId: shop.id,
            wallet,
            kind,
            amount: kind === 'sale' ? amount : -amount,
            at,
            freeAt,
            order,
            shopOrder,
          })
      }
      add('sale', receivedAt, sold)
      for (const refund of refundsOf(sold)) add('refund', refund.at, refund.lines)
    }
  return entries
}

/**
 * What a store has paid from its funds: from those for everybody first, then from those for the supplier. A refund
 * returns to where it came from.
 */
function purchasesOf(shop: Shop, orders: Order[], written: Entry[]) {
  const funds = written.filter(({ wallet }) => wallet === 'funds')
  const known = funds.length
  const bought = orders
    .filter(
      ({ channel, paidAt, buyer }) => channel === fundsChannel && paidAt && buyer.userId === shop.ownerId,
    )
    .sort((a, b) => a.paidAt! - b.paidAt!)
  for (const order of bought) {
    const [shopOrder] = order.shops
    const before = funds.length
    const add = (kind: 'purchase' | 'purchaseRefund', at: number, amount: number, supplierId?: string) => {
      const id = `${shopOrder!.id}${funds.length - before}`
      if (amount)
        funds.push({ id, shopId: shop.id, wallet: 'funds', kind, amount, at, supplierId, order, shopOrder })
    }
    const due = paidFor(linesOf(order)).cash
    const forAll = balanceOf(
      funds.filter(({ supplierId }) => !supplierId),
      order.paidAt,
    ).available
    const fromAll = Math.min(due, forAll)
    const taken = [{ amount: fromAll }, { amount: due - fromAll, supplierId: shopOrder!.shopId }]
    for (const { amount, supplierId } of taken) add('purchase', order.paidAt!, -amount, supplierId)
    for (const refund of refundsOf(linesOf(order))) {
      let left = paidFor(refund.lines).cash
      for (const part of taken) {
        const amount = Math.min(part.amount, left)
        add('purchaseRefund', refund.at, amount, part.supplierId)
        part.amount -= amount
        left -= amount
      }
    }
  }
  return funds.slice(known)
}
