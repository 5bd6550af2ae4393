import { day, workdaysAfter } from '../dates'
import type { createShops, Shop } from './catalogue/shops'
import { isMemberOrder, linesOf, paidFor, type Order, type OrderLine, type ShopOrder } from './order'
import type { createOrders } from './orders'
import type { createStoreInvitations } from './storeInvitations'
import { voucherKinds, type VoucherKind } from './vouchers'

/**
 * All money that the mall keeps for others, in one book: every balance is a sum of its entries. Amounts are in fen,
 * fire power in hundredths.
 *
 * What orders bring a shop and take from it is read from the orders: nobody writes it down a second time. Another area
 * writes what it alone knows. Beside its own code it names its wallets with what happens in them, and what else its
 * entries tell:
 *
 *   declare module '../records/book' {
 *     interface Wallets {
 *       savings: 'deposit' | 'fee'
 *     }
 *     interface About {
 *       month?: string
 *     }
 *   }
 *   book.write({ owner: user.userId, wallet: 'savings', kind: 'deposit', amount: 50_000 })
 *   const fee = book.spend({ owner: user.userId, wallet: 'savings', kind: 'fee', amount: 200, month: '2026-05' })
 *   if (typeof fee === 'string') return refuse(c, fee)
 *   const { available } = balanceOf(book.of(user.userId, 'savings'))
 *
 * It is taken out through `withdraw`, which the switches of the bank decide.
 */
export interface Entry<In extends Wallet = Wallet> extends About {
  id: string
  /** Whose it is: the id of a shop, a person, an account at another server. */
  owner: string
  wallet: In
  kind: Wallets[In] | 'withdrawal'
  /** Above 0 it came in, below 0 it went out. */
  amount: number
  at: number
  /** From when its owner can use it, if not at once. */
  freeAt?: number
}

/** What an entry is about. */
export interface About {
  order?: Order
  shopOrder?: ShopOrder
  /** The only supplier whom these funds pay. */
  supplierId?: string
}

/** Each with what happens in it. */
export interface Wallets {
  /** What buyers have paid a shop in money. */
  sales: 'sale' | 'refund'
  /** What the cash register of a partner has taken. */
  register: 'sale'
  /** What the mall owes a franchise store for vouchers of the two kinds, … */
  lunvar: 'sale' | 'refund' | 'transfer'
  promotion: 'sale' | 'refund' | 'transfer'
  /** … and for the sales of shops that it has invited. */
  commission: 'sale' | 'refund'
  /** Only pays for purchases. */
  funds: 'purchase' | 'purchaseRefund' | 'remittance' | 'transfer'
}
export type Wallet = keyof Wallets

type NewEntry<In extends Wallet> = Omit<Entry<In>, 'id' | 'at'> & { at?: number }

/** Until its money has left or come back, the money is frozen. */
export const withdrawalStates = {
  inReview: -1,
  atBank: 0,
  paid: 1,
  failed: 2,
  tooLittleMoney: 3,
  refused: 102,
  putOff: 106,
} as const
export type WithdrawalState = (typeof withdrawalStates)[keyof typeof withdrawalStates]

export interface Withdrawal extends Entry {
  state: WithdrawalState
  /** Why it was refused, or has failed. */
  reason: string
  /** Since when it has been paid or given up. */
  endedAt?: number
}

/** What the mall pays a shop for the vouchers that it has taken. */
const voucherShare = 0.9
/** For that long the mall keeps it. */
const voucherWorkdays = 7
/** What a store earns by each sale of a shop that it has invited, and for how many days the mall keeps it. */
const commissionShare = 0.05
const commissionDays = 7
/** By which a store pays from its funds. */
export const fundsChannel = 104

const sum = (entries: Entry[]) => entries.reduce((total, { amount }) => total + amount, 0)
export const isWithdrawal = (entry: Entry): entry is Withdrawal => entry.kind === 'withdrawal'
const isOpen = (entry: Entry, at: number) =>
  isWithdrawal(entry) && (entry.endedAt === undefined || entry.endedAt > at)
/** A withdrawal that came to nothing has cost nothing. */
const counts = (entry: Entry, at: number) =>
  entry.at <= at && (!isWithdrawal(entry) || entry.state === withdrawalStates.paid || isOpen(entry, at))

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
  function of(owner: string, ...wallets: Wallet[]) {
    const own = [...written, ...withdrawals].filter((entry) => entry.owner === owner)
    const shop = shops.byId(owner)
    const ordered = shop
      ? [...salesOf(shop, orders.all, storeInvitations), ...purchasesOf(shop, orders.all, own)]
      : []
    return [...own, ...ordered]
      .filter(({ wallet }) => !wallets.length || wallets.includes(wallet))
      .sort((a, b) => b.at - a.at)
  }

  const entryOf = <In extends Wallet>(entry: NewEntry<In>): Entry<In> => ({
    id: nextId(),
    at: Date.now(),
    ...entry,
  })

  /** One of the two texts refuses no amount at all, and more than there is. */
  function take<Taken extends Entry>(taken: Taken[], entry: Taken, [wrong, tooMuch]: [string, string]) {
    const { owner, wallet, amount, at } = entry
    if (!(Number.isInteger(amount) && amount < 0)) return wrong
    if (-amount > balanceOf(of(owner, wallet), at).available) return tooMuch
    taken.push(entry)
    return entry
  }

  return {
    of,
    write: <In extends Wallet>(entry: NewEntry<In>) => void written.push(entryOf(entry)),
    /** Pays for something if there is enough. A text refuses it. */
    spend: <In extends Wallet>(wish: NewEntry<In>) =>
      take(written, entryOf({ ...wish, amount: -wish.amount }), ['金额有误', '余额不足']),
    /** What a store can pay a supplier with: funds for everybody, and those for him alone. */
    fundsFor(shopId: string | undefined, supplierId: string) {
      const funds = shopId ? of(shopId, 'funds') : []
      const tiedTo = (supplier?: string) =>
        balanceOf(funds.filter((entry) => entry.supplierId === supplier)).available
      return { platform: tiedTo(), supplier: tiedTo(supplierId) }
    },

    /** Everybody's, in the order in which they were asked for. */
    withdrawals,
    /** Somebody wants his money on his bank card. A text refuses it. */
    withdraw(wish: Pick<Withdrawal, 'owner' | 'wallet' | 'amount'> & { at?: number }) {
      const entry = entryOf({ ...wish, amount: -wish.amount, kind: 'withdrawal' })
      return take(withdrawals, { ...entry, state: withdrawalStates.inReview, reason: '' }, [
        '提取金额有误',
        '可提取余额不足',
      ])
    },
  }
}

/** The bank or the mall moves a withdrawal on. Answers whether that was still to be decided. */
export function decide(withdrawal: Withdrawal, state: WithdrawalState, reason = '', at = Date.now()) {
  if (withdrawal.endedAt) return false
  withdrawal.state = state
  withdrawal.reason = reason
  if (state > withdrawalStates.atBank && state !== withdrawalStates.putOff) withdrawal.endedAt = at
  return true
}

/** Money is on its card by the next working day, unless somebody has put it off. */
export const isDue = ({ state, at, endedAt }: Withdrawal, now: number) =>
  !endedAt && state !== withdrawalStates.putOff && workdaysAfter(at, 1) <= now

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
  order.store ? order.store === shop.ownerId : shopId === shop.id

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
            owner: shop.id,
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
 * What a store has paid from its funds: from those for the supplier first, since they are of no other use, then from
 * those for everybody. A refund returns to where it came from, what was taken last first.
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
        funds.push({ id, owner: shop.id, wallet: 'funds', kind, amount, at, supplierId, order, shopOrder })
    }
    const due = paidFor(linesOf(order)).cash
    const { shopId: supplierId } = shopOrder!
    const forSupplier = balanceOf(
      funds.filter((entry) => entry.supplierId === supplierId),
      order.paidAt,
    ).available
    const fromSupplier = Math.min(due, forSupplier)
    const taken = [{ amount: fromSupplier, supplierId }, { amount: due - fromSupplier }]
    for (const { amount, supplierId } of taken) add('purchase', order.paidAt!, -amount, supplierId)
    for (const refund of refundsOf(linesOf(order))) {
      let left = paidFor(refund.lines).cash
      for (const part of taken.toReversed()) {
        const amount = Math.min(part.amount, left)
        add('purchaseRefund', refund.at, amount, part.supplierId)
        part.amount -= amount
        left -= amount
      }
    }
  }
  return funds.slice(known)
}
