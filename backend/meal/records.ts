import { couponsFor, couponsNeeded, pointsNeeded } from '../../src/common/meals/coupons'
import type { MealBuyState } from '../../src/common/api/mealOrders'
import type { PayoutCard } from '../../src/common/api/bankCards'
import { hour, minute, workdaysAfter } from '../dates'
import { balanceOf, type Wallet } from '../records/book'
import { createPayPasswords } from '../records/payPasswords'
import type { User } from '../records/users'
import type { World } from '../records/world'
import { restaurantOf, restaurants, type Restaurant } from './restaurants'

declare module '../records/book' {
  interface Wallets {
    /** Income from coupons sold at a restaurant, and transfers to it. Can buy coupons and be withdrawn. */
    mealIncome: 'sold' | 'transfer' | 'revoked' | 'coupons'
    /** Money stored at the restaurant. */
    mealStored: 'deposit' | 'bill'
    /** Points for coupons given away or sold. Each entry is in hundredths of a point, whose value is `pointRate`. */
    mealPoints: 'shared' | 'sold' | 'bill'
  }
}
export type MealWallet = Extract<Wallet, `meal${string}`>

/** Payment channels of orders. */
export const channels = {
  1: { key: 'WX', name: '微信支付' },
  2: { key: 'ALI_PAY', name: '支付宝' },
  3: { key: 'UNION_PAY', name: '云闪付' },
  4: { key: 'PAYMENT', name: '货款余额' },
  5: { key: 'INTEGRAL_PAY', name: '用餐券' },
  6: { key: 'BALANCE_PAY', name: '储值余额' },
  7: { key: 'PAY_FOR_THE_GOODS', name: '货款转账凭证' },
  8: { key: 'COUPON_PAY', name: '餐券' },
} as const
export type MealChannel = keyof typeof channels

export interface MealOrder {
  number: string
  kind: MealBuyState
  user: User
  restaurant: Restaurant
  /** In fen. */
  amount: number
  createdAt: number
  /** Payment deadline. */
  expiresAt: number
  paidAt?: number
  cancelledAt?: number
  /** How the order was paid; before that, how the buyer has chosen to pay a bill. */
  channel?: MealChannel
  /** Coupons in hundredths: spent on this order, gained by it, and still left of those gained. */
  used: number
  won: number
  left: number
  /** The coupons may be offered for sale before the waiting period ends. */
  publishable?: boolean
  /** The offer through which another user has shared these coupons. */
  offer?: string
}

/** Coupons given to another user, or offered to everyone. */
export interface Offer {
  id: string
  kind: 'SHARE' | 'PUBLISH'
  user: User
  batch: MealOrder
  /** In hundredths, as all coupon counts. */
  count: number
  status: 'SUCCESS' | 'FAIL' | 'WAIT'
  createdAt: number
  paidAt?: number
  receiver?: User
}

/** A bank transfer to a restaurant that the user has reported. */
export interface Transfer {
  id: string
  user: User
  restaurant: Restaurant
  person: string
  amount: number
  pictures: string[]
  createdAt: number
  status: string
  reason: string
}

/** In percent. Buying coupons adds 10 % to them, and storing money adds 10 % of the amount in coupons. */
export const rates = {
  purchaseRate: 110,
  purchaseCouponRatio: 100,
  rechargeRate: 10,
  rechargeCouponRatio: 100,
  withdrawalHandlingFee: 0.6,
}
/** Paying a bill with money earns 5 % of it in whole coupons. */
const billShare = 0.05
/** Giving away or selling bought coupons earns 10 % of their value in points. */
const pointsShare = 0.1
/** The value of one point, in yuan. */
export const pointRate = 0.5
/** The points that a bill costs. Only whole points can be spent. */
export const pointsFor = (amount: number) => pointsNeeded(amount / 100, pointRate)
const payable = 15 * minute
/** Expired orders cannot be paid any more. Unless the app cancels them, the server does so after this time. */
const cleanupDelay = hour
const publishWorkdays = 7

export const accountOf = (user: User, { id }: Restaurant) => `meal:${user.userId}:${id}`
export const restaurantOfAccount = (owner: string) => restaurantOf(owner.split(':')[2])
export const worthOfCoupons = (count: number, { couponPrice }: Restaurant) =>
  Math.round((count * couponPrice) / 100)

export type Meals = ReturnType<typeof createMeals>

export function createMeals({ book }: World) {
  const orders: MealOrder[] = []
  const offers: Offer[] = []
  const transfers: Transfer[] = []
  const payments = new Map<string, { order: MealOrder; channel: MealChannel; state: 1 | 2 | 3 }>()
  const favourites = new Map<string, string[]>()
  const cards = new Map<User, PayoutCard>()
  const passwords = createPayPasswords()
  let last = 0
  const next = (prefix: string, at = Date.now()) =>
    `${prefix}${String(at).slice(2, 10)}${String(++last).padStart(5, '0')}`

  /** The user's balance at the restaurant, or 0 when refunds exceeded it. */
  const balance = (user: User, restaurant: Restaurant, wallet: MealWallet) =>
    Math.max(0, balanceOf(book.of(accountOf(user, restaurant), wallet)).available)
  const batchesOf = (user: User, restaurant?: Restaurant) =>
    orders.filter(
      (order) => order.user === user && order.left > 0 && (!restaurant || order.restaurant === restaurant),
    )
  const heldBy = (user: User, restaurant: Restaurant) =>
    batchesOf(user, restaurant).reduce((sum, { left }) => sum + left, 0)

  /** Spends coupons on a bill, oldest first. */
  function useCoupons(user: User, restaurant: Restaurant, amount: number) {
    const held = heldBy(user, restaurant)
    if (worthOfCoupons(held, restaurant) < amount) return undefined
    const used = Math.min(held, couponsNeeded(amount, restaurant.couponPrice) * 100)
    let open = used
    for (const batch of batchesOf(user, restaurant).sort((a, b) => a.createdAt - b.createdAt)) {
      const taken = Math.min(open, batch.left)
      batch.left -= taken
      open -= taken
    }
    return used
  }

  /** Charges an order to the buyer's balance at the restaurant. Returns the reason when it is refused. */
  function take(order: MealOrder, channel: MealChannel, at: number) {
    const { user, restaurant, amount } = order
    const spend = (wallet: MealWallet, kind: 'bill' | 'coupons', cost = amount) => {
      const expense = { owner: accountOf(user, restaurant), wallet, kind, amount: cost, at }
      const spent = book.spend(expense as never)
      return typeof spent === 'string' ? spent : undefined
    }
    if (channel === 4) return spend('mealIncome', 'coupons')
    if (channel === 5) return spend('mealPoints', 'bill', pointsFor(amount) * 100)
    if (channel === 6) return spend('mealStored', 'bill')
    if (channel !== 8) return undefined
    const used = useCoupons(user, restaurant, amount)
    if (used === undefined) return '餐券数量不足'
    order.used = used
    return undefined
  }

  function wonBy({ kind, amount, restaurant: { couponPrice } }: MealOrder, channel: MealChannel) {
    if (kind === 'BUY_COUPON_ORDER')
      return Math.round(couponsFor(amount, couponPrice, rates, 'purchase') * 100)
    if (kind === 'RECHARGE_ORDER') return Math.round(couponsFor(amount, couponPrice, rates, 'recharge') * 100)
    return channel <= 3 && couponPrice ? Math.floor((amount * billShare) / couponPrice) * 100 : 0
  }

  const meals = {
    orders,
    offers,
    transfers,
    payments,
    cards,
    passwords,
    next,
    balance,
    batchesOf,
    heldBy,
    entriesOf: (user: User, wallet: MealWallet) =>
      restaurants
        .flatMap((restaurant) => book.of(accountOf(user, restaurant), wallet))
        .sort((a, b) => b.at - a.at),

    favouritesOf(user: User) {
      const { userId } = user
      if (!favourites.has(userId)) favourites.set(userId, [])
      return favourites.get(userId)!
    },
    collectorsOf: (restaurant: Restaurant) =>
      Math.round(restaurant.score * 37 + (Number(restaurant.id) % 90)) +
      [...favourites.values()].filter((ids) => ids.includes(restaurant.id)).length,

    order(input: Pick<MealOrder, 'kind' | 'user' | 'restaurant' | 'amount' | 'channel'>, at = Date.now()) {
      const order: MealOrder = {
        ...input,
        number: next('MC', at),
        createdAt: at,
        expiresAt: at + payable,
        used: 0,
        won: 0,
        left: 0,
      }
      orders.unshift(order)
      return order
    },

    /** Pays an order once. Returns the reason when it is refused. */
    pay(order: MealOrder, channel: MealChannel, at = Date.now()) {
      if (order.paidAt) return '订单已支付，请勿重复支付'
      if (order.cancelledAt || order.expiresAt <= at) return '订单已取消'
      const refused = take(order, channel, at)
      if (refused) return refused
      order.paidAt = at
      order.channel = channel
      order.won = order.left = wonBy(order, channel)
      const { user, restaurant, amount } = order
      if (order.kind === 'RECHARGE_ORDER')
        book.write({ owner: accountOf(user, restaurant), wallet: 'mealStored', kind: 'deposit', amount, at })
      return undefined
    },
    cancel(order: MealOrder, at = Date.now()) {
      if (order.paidAt || order.cancelledAt) return false
      order.cancelledAt = at
      return true
    },

    /** Coupons can be offered only some days after they were bought. */
    canPublish: ({ paidAt, publishable }: MealOrder) =>
      publishable || (paidAt !== undefined && workdaysAfter(paidAt, publishWorkdays) <= Date.now()),

    /** Gives coupons of a batch to a user, or offers them to everyone. Returns the reason when it is refused. */
    offer(input: Pick<Offer, 'user' | 'batch' | 'count' | 'receiver'>, at = Date.now()) {
      const { user, batch, count, receiver } = input
      if (batch.user !== user) return '餐券不存在'
      if (!(Number.isInteger(count) && count > 0)) return '餐券数量有误'
      if (count > batch.left) return '餐券数量不足'
      batch.left -= count
      const offer: Offer = {
        ...input,
        id: next('MS', at),
        kind: receiver ? 'SHARE' : 'PUBLISH',
        status: 'WAIT',
        createdAt: at,
      }
      offers.unshift(offer)
      if (receiver) {
        const { restaurant } = batch
        const amount = worthOfCoupons(count, restaurant)
        const order = meals.order({ kind: 'BUY_COUPON_ORDER', user: receiver, restaurant, amount }, at)
        Object.assign(order, { offer: offer.id, paidAt: at, won: count, left: count })
        meals.settle(offer, 'SUCCESS', at)
      }
      return offer
    },
    /** Completes an offer: sold coupons are credited as money, unsold ones are returned. */
    settle(offer: Offer, status: 'SUCCESS' | 'FAIL', at = Date.now()) {
      if (offer.status !== 'WAIT') return
      const { batch, count, user, receiver } = offer
      offer.status = status
      if (status === 'FAIL') return void (batch.left += count)
      offer.paidAt = at
      const worth = worthOfCoupons(count, batch.restaurant)
      const owner = accountOf(user, batch.restaurant)
      if (!receiver) book.write({ owner, wallet: 'mealIncome', kind: 'sold', amount: worth, at })
      // Coupons received from others earn no points. Otherwise friends could create points by exchanging them.
      const points = batch.offer ? 0 : Math.floor((worth * pointsShare) / 100) * 100
      if (points)
        book.write({ owner, wallet: 'mealPoints', kind: receiver ? 'shared' : 'sold', amount: points, at })
    },

    passTime(now: number) {
      for (const order of orders)
        if (order.expiresAt + cleanupDelay <= now) meals.cancel(order, order.expiresAt)
    },
  }
  return meals
}
