import { dayText, minute, timeText } from '../dates'
import { balanceOf } from '../records/book'
import { createRemittances } from '../records/remittances'
import type { World } from '../records/world'
import { createAccounts, type Account } from './accounts'
import { createEnterprises, type Enterprise, type MarketGoods } from './enterprises'
import { secretNumber } from './secretNumber'

declare module '../records/book' {
  interface Wallets {
    /** Goods money of the promotion market's accounts: see `purseOf`. */
    market: 'sale' | 'purchase' | 'remittance'
    /** What they have in the account of a partner, from which they can pay. */
    cloud: 'deposit' | 'purchase'
  }
  interface About {
    purchase?: Purchase
    /** Its owner wants to keep the money that he has asked for. */
    takingBack?: 'asked' | 'granted' | 'refused'
  }
}

/** Units on offer at one price: of a trader of the market, or what an account has released. */
export interface Listing {
  id: string
  /** By which its owner knows the release. */
  number: string
  owner?: Account
  goods: MarketGoods
  /** Of one unit, in fen. */
  price: number
  count: number
  at: number
  /** It has been taken back: what was sold by then stays sold. */
  endedAt?: number
}

/** Units of a listing that somebody has asked for. Until they are paid they are kept for him, but not for long. */
export interface Purchase {
  number: string
  /** Nobody for the traders of the market. */
  buyer?: Account
  listing: Listing
  count: number
  /** By which he pays. */
  channel: number
  at: number
  paidAt?: number
  /** Another has taken its place. */
  closedAt?: number
  /** It was sent to the buyer's home. Everything else is stored for him. */
  delivery?: Delivery
}

interface Delivery {
  /** 1 to ship, 2 on its way, 3 received, 4 to 6 from the refund asked for to the refunded. */
  state: 1 | 2 | 3 | 4 | 5 | 6
  waybill: string
}

/** Units that an enterprise has given somebody for what he has bought. They can be fetched, but not released. */
export interface Gift {
  id: string
  owner: Account
  goods: MarketGoods
  count: number
  at: number
  for: Purchase[]
}

/** Units that are sent home out of the store. */
export interface PickUp {
  id: string
  number: string
  owner: Account
  goods: MarketGoods
  count: number
  /** How many of them were given to him. */
  given: number
  at: number
  /** The id of its address in the account's book, and how that read. */
  address: {
    id: string
    name: string
    phone: string
    province: string
    city: string
    county: string
    detailed: string
  }
  state: 1 | 2 | 3
  sentAt?: number
  receivedAt?: number
  waybill?: string
  /** Its owner wants to keep the units: 1 asked for, 2 granted, 3 refused, 4 withdrawn. */
  cancellation?: {
    number: string
    at: number
    reason: string
    state: 1 | 2 | 3 | 4
    decidedAt?: number
    refusal?: string
  }
}

export type Market = ReturnType<typeof createMarket>

/** For how long units are kept for whoever has not paid yet. */
const patience = 15 * minute

export const isKept = ({ paidAt, closedAt, at }: Purchase, now = Date.now()) =>
  Boolean(paidAt) || (!closedAt && at + patience > now)
export const dueOf = ({ count, listing }: Purchase) => count * listing.price

/**
 * The promotion market. Every unit is in one place: on offer, kept for a buyer, in somebody's store, or on its way to
 * his home; and all views are worked out from these records.
 */
export function createMarket(world: World) {
  const { book } = world
  const enterprises = createEnterprises(world)
  const goods = enterprises.flatMap((enterprise) => enterprise.goods)
  const accounts = createAccounts()
  const listings: Listing[] = []
  const purchases: Purchase[] = []
  const gifts: Gift[] = []
  const pickUps: PickUp[] = []

  const countOf = (all: { count: number }[]) => all.reduce((sum, { count }) => sum + count, 0)
  const takenOf = (listing: Listing) => purchases.filter((each) => each.listing === listing && isKept(each))

  const market = {
    enterprises,
    goods,
    accounts,
    listings,
    purchases,
    gifts,
    pickUps,
    /** Between which times of the day people can buy and release, and whether they can at all. */
    hours: [['00:00:00', '23:59:59']] as [from: string, to: string][],
    closed: false,
    isOpen(now = Date.now()) {
      const clock = timeText(now).slice(11)
      return !market.closed && market.hours.some(([from, to]) => from <= clock && clock <= to)
    },
    /** The servers take a moment until they know a purchase. */
    slowness: 0,
    remittances: createRemittances(({ shopId, supplierId, amount }, at) => {
      const owner = purseOf(
        accounts.byId(shopId)!,
        enterprises.find(({ id }) => id === supplierId),
      )
      book.write({ owner, wallet: 'market', kind: 'remittance', amount, at })
    }),

    /** The number of a seller, which buyers see: it leads to nobody's account. */
    sellerOf: ({ id }: Listing) => `8${id}`,
    /** What can still be bought of a listing. What the buyer himself has not paid yet gives way to his next order. */
    leftOf(listing: Listing, buyer?: Account) {
      const taken = takenOf(listing).filter((each) => each.paidAt || !buyer || each.buyer !== buyer)
      return listing.endedAt ? 0 : listing.count - countOf(taken)
    },
    /** What nobody has paid yet, although somebody may be paying for it. */
    unsoldOf: (listing: Listing) =>
      listing.endedAt ? 0 : listing.count - countOf(takenOf(listing).filter(({ paidAt }) => paidAt)),
    offersOf: (wanted: MarketGoods, buyer: Account) =>
      listings.filter(
        (each) => each.goods === wanted && each.owner !== buyer && market.leftOf(each, buyer) > 0,
      ),
    /** How many more units somebody may buy today: only what he has paid counts. */
    allowanceOf(buyer: Account, wanted: MarketGoods, now = Date.now()) {
      const today = purchases.filter(
        (each) =>
          each.buyer === buyer &&
          each.listing.goods === wanted &&
          each.paidAt &&
          dayText(each.at) === dayText(now),
      )
      return wanted.ended || wanted.enterprise.soldOut ? 0 : Math.max(0, wanted.dayLimit - countOf(today))
    },

    offer(listing: Omit<Listing, 'id' | 'number' | 'at'> & { at?: number }) {
      const id = secretNumber()
      const added: Listing = { at: Date.now(), ...listing, id, number: `FB${id}` }
      listings.push(added)
      return added
    },
    /** What a buyer has not paid yet is no longer kept for him. */
    letGo(buyer: Account, wanted: MarketGoods) {
      for (const each of purchases)
        if (each.buyer === buyer && each.listing.goods === wanted && !each.paidAt)
          each.closedAt ??= Date.now()
    },
    /** Keeps units for a buyer until he has paid. */
    ask(wish: Omit<Purchase, 'number' | 'at'> & { at?: number }) {
      const at = wish.at ?? Date.now()
      const purchase: Purchase = {
        ...wish,
        at,
        number: `TG${dayText(at).replaceAll('-', '')}${secretNumber()}`,
      }
      purchases.push(purchase)
      return purchase
    },
    /** The money is there. A text refuses it. */
    pay(purchase: Purchase, at = Date.now()) {
      if (purchase.paidAt) return '订单已支付'
      if (!isKept(purchase, at)) return '订单已关闭'
      purchase.paidAt = at
      const { owner } = purchase.listing
      if (owner)
        book.write({
          owner: purseOf(owner),
          wallet: 'market',
          kind: 'sale',
          amount: dueOf(purchase),
          purchase,
          at,
        })
      return undefined
    },
    /** Pays from what its buyer has with the enterprise, and the rest from what he has with the market. */
    payFromMoney(purchase: Purchase, at = Date.now()) {
      const { buyer, listing } = purchase
      const { enterprise } = listing.goods
      if (!buyer) return '订单不存在'
      const due = dueOf(purchase)
      const tied = Math.min(due, market.moneyOf(buyer, enterprise))
      if (due - tied > market.moneyOf(buyer)) return '货款不足'
      const refusal = market.pay(purchase, at)
      if (refusal) return refusal
      for (const [owner, amount] of [
        [purseOf(buyer, enterprise), tied],
        [purseOf(buyer), due - tied],
      ] as const)
        if (amount) book.spend({ owner, wallet: 'market', kind: 'purchase', amount, purchase, at })
      return undefined
    },
    payFromCloud(purchase: Purchase) {
      const [owner, amount] = [purchase.buyer!.id, dueOf(purchase)]
      if (balanceOf(book.of(owner, 'cloud')).available < amount) return '云账户余额不足'
      const refusal = market.pay(purchase)
      if (!refusal) book.spend({ owner, wallet: 'cloud', kind: 'purchase', amount, purchase })
      return refusal
    },

    /** What somebody has in the store: bought units can be released, given ones cannot. */
    stockOf(owner: Account, wanted: MarketGoods) {
      const own = <Each extends { goods: MarketGoods; owner?: Account }>(all: Each[]) =>
        all.filter((each) => each.owner === owner && each.goods === wanted)
      const bought = purchases.filter(
        (each) => each.buyer === owner && each.listing.goods === wanted && each.paidAt && !each.delivery,
      )
      const out = own(pickUps).filter(({ cancellation }) => cancellation?.state !== 2)
      const givenOut = out.reduce((sum, { given }) => sum + given, 0)
      const released = own(listings).reduce(
        (sum, each) => sum + (each.endedAt ? countOf(takenOf(each)) : each.count),
        0,
      )
      return {
        bought: countOf(bought) - released - (countOf(out) - givenOut),
        given: countOf(own(gifts)) - givenOut,
      }
    },
    /** Units of it leave the store, the given ones first. Whoever asks has seen that there are enough. */
    takeOut(wish: Omit<PickUp, 'id' | 'number' | 'given' | 'state' | 'at'> & { at?: number }) {
      const { owner, goods: wanted, count } = wish
      const id = secretNumber()
      const given = Math.min(count, market.stockOf(owner, wanted).given)
      const pickUp: PickUp = { at: Date.now(), ...wish, id, number: `TH${id}`, given, state: 1 }
      pickUps.unshift(pickUp)
      return pickUp
    },

    /** What an account has with the market, or with one of its enterprises, and how its money came and went. */
    moneyOf: (owner: Account, enterprise?: Enterprise) =>
      balanceOf(book.of(purseOf(owner, enterprise), 'market')).available,
    entriesOf: (owner: Account) =>
      [undefined, ...enterprises]
        .flatMap((enterprise) =>
          book.of(purseOf(owner, enterprise), 'market').map((entry) => ({ entry, enterprise })),
        )
        .sort((a, b) => b.entry.at - a.entry.at),
  }
  return market
}

/** Who holds the money of an account in the book: the market for everything, or an enterprise for its own goods. */
export const purseOf = ({ id }: Account, enterprise?: Enterprise) =>
  enterprise ? `${id}.${enterprise.id}` : id

/** One of the market's traders buys what an account has released. */
export function sell(market: Market, listing: Listing, count: number, at = Date.now()) {
  const sold = Math.min(count, market.leftOf(listing))
  if (sold > 0) market.pay(market.ask({ listing, count: sold, channel: 4, at }), at)
  return Math.max(0, sold)
}
