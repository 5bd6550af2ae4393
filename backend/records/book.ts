import { day, workdaysAfter } from '../dates'
import type { createShops, Shop } from './catalogue/shops'
import { isMemberOrder, linesOf, paidFor, type Order, type OrderLine, type ShopOrder } from './order'
import type { createOrders } from './orders'
import type { createStoreInvitations } from './storeInvitations'
import { voucherKinds, type VoucherKind } from './vouchers'

/**
 * All money that the mall keeps for others, in one ledger: every balance is the sum of its entries. Amounts are in fen,
 * fire power in hundredths.
 *
 * Entries for sales and refunds are derived from the orders and not stored again. Other areas write their own entries.
 * An area declares its wallets, the kinds of their entries and additional fields beside its own code:
 *
 *   declare module '../records/book' {
 *     interface Wallets {
 *       savings: 'deposit' | 'fee'
 *     }
 *     interface About {
 *       month?: string
 *     }
 *   }
 */
export interface Entry<In extends Wallet = Wallet> extends About {
  id: string
  /** The owner: id of a shop, a user, or an account at another server. */
  owner: string
  wallet: In
  kind: Wallets[In] | 'withdrawal'
  /** Positive for income, negative for spending. */
  amount: number
  at: number
  /** When the owner can use the money, if not at once. */
  freeAt?: number
}

/** What an entry refers to. */
export interface About {
  order?: Order
  shopOrder?: ShopOrder
  /** The only supplier that can be paid with these funds. */
  supplierId?: string
}

/** Wallets with the kinds of their entries. */
export interface Wallets {
  /** Money that buyers have paid a shop. */
  sales: 'sale' | 'refund'
  /** Sales of the partner's cash register. */
  register: 'sale'
  /** What the mall owes a franchise store for each kind of vouchers, … */
  lunvar: 'sale' | 'refund' | 'transfer'
  promotion: 'sale' | 'refund' | 'transfer'
  /** … and for the sales of shops that the store has invited. */
  commission: 'sale' | 'refund'
  /** Can only be spent on purchases. */
  funds: 'purchase' | 'purchaseRefund' | 'remittance' | 'transfer'
}
export type Wallet = keyof Wallets

type NewEntry<In extends Wallet> = Omit<Entry<In>, 'id' | 'at'> & { at?: number }

/** States of a withdrawal. Its money is frozen until the withdrawal has been paid or has failed. */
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
  /** Why the withdrawal was refused or has failed. */
  reason: string
  /** When the withdrawal was paid or ended otherwise. */
  endedAt?: number
}

/** Share of a voucher's value that the mall pays to the shop. */
const voucherShare = 0.9
/** Working days for which the mall holds that money. */
const voucherWorkdays = 7
/** A store's commission on each sale of a shop that it has invited, and the days for which the mall holds it. */
const commissionShare = 0.05
const commissionDays = 7
/** The channel with which a store pays from its funds. */
export const fundsChannel = 104

const sum = (entries: Entry[]) => entries.reduce((total, { amount }) => total + amount, 0)
export const isWithdrawal = (entry: Entry): entry is Withdrawal => entry.kind === 'withdrawal'
const isOpen = (entry: Entry, at: number) =>
  isWithdrawal(entry) && (entry.endedAt === undefined || entry.endedAt > at)
/** A withdrawal that failed or was refused does not change the balance. */
const counts = (entry: Entry, at: number) =>
  entry.at <= at && (!isWithdrawal(entry) || entry.state === withdrawalStates.paid || isOpen(entry, at))

/** The balance of entries at a given time. */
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

  /** All entries of an owner, newest first. */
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

  /** Adds a spending entry, or returns one of the two texts: for an invalid amount, and for more than the balance. */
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
    /** Pays for something if the balance is sufficient; otherwise returns the reason. */
    spend: <In extends Wallet>(input: NewEntry<In>) =>
      take(written, entryOf({ ...input, amount: -input.amount }), ['金额有误', '余额不足']),
    /** Funds with which a store can pay a supplier: general ones, and those tied to this supplier. */
    fundsFor(shopId: string | undefined, supplierId: string) {
      const funds = shopId ? of(shopId, 'funds') : []
      const tiedTo = (supplier?: string) =>
        balanceOf(funds.filter((entry) => entry.supplierId === supplier)).available
      return { platform: tiedTo(), supplier: tiedTo(supplierId) }
    },

    /** Withdrawals of all owners, in the order of their requests. */
    withdrawals,
    /** Requests a withdrawal to the owner's bank card. Returns the reason when it is refused. */
    withdraw(input: Pick<Withdrawal, 'owner' | 'wallet' | 'amount'> & { at?: number }) {
      const entry = entryOf({ ...input, amount: -input.amount, kind: 'withdrawal' })
      return take(withdrawals, { ...entry, state: withdrawalStates.inReview, reason: '' }, [
        '提取金额有误',
        '可提取余额不足',
      ])
    },
  }
}

/** Moves a withdrawal to another state. Returns whether it was still open. */
export function decide(withdrawal: Withdrawal, state: WithdrawalState, reason = '', at = Date.now()) {
  if (withdrawal.endedAt) return false
  withdrawal.state = state
  withdrawal.reason = reason
  if (state > withdrawalStates.atBank && state !== withdrawalStates.putOff) withdrawal.endedAt = at
  return true
}

/** Withdrawals are paid by the next working day unless they have been postponed. */
export const isDue = ({ state, at, endedAt }: Withdrawal, now: number) =>
  !endedAt && state !== withdrawalStates.putOff && workdaysAfter(at, 1) <= now

/** Groups refunded lines by the time of their refund. */
const refundsOf = (lines: OrderLine[]) =>
  [...new Set(lines.map(({ refundedAt }) => refundedAt))].flatMap((at) =>
    at ? [{ at, lines: lines.filter(({ refundedAt }) => refundedAt === at) }] : [],
  )

/** Income from order lines: the wallet, and until when the mall holds it. */
interface Earning {
  wallet: Wallet
  amount: number
  freeAt: number
}

/** Each line's share is rounded separately, so that a refund subtracts exactly what the line has earned. */
const shareOf = (lines: OrderLine[], kind: 'cash' | VoucherKind, share: number) =>
  lines.reduce((total, { paid }) => total + Math.round(paid[kind] * share), 0)

/** What the mall pays a shop for the vouchers spent on these lines. */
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

/** A salesperson's sale belongs to their store, which buys the goods from the maker. */
export const isSoldBy = (shop: Shop, order: Order, { shopId }: ShopOrder) =>
  order.store ? order.store === shop.ownerId : shopId === shop.id

/** A sale is credited once the buyer has received the goods. A later refund is debited. */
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
        // The sender is paid for the freight and keeps it after a refund.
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
 * What a store has paid from its funds: first from those tied to the supplier, then from general ones. A refund returns
 * in reverse order.
 */
function purchasesOf(shop: Shop, orders: Order[], written: Entry[]) {
  const funds = written.filter(({ wallet }) => wallet === 'funds')
  const countBefore = funds.length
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
  return funds.slice(countBefore)
}
