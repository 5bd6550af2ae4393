import { day } from '../../dates'

/** A shop's coupon. Amounts are in fen. */
export interface Coupon {
  id: string
  shopId: string
  /** Minimum amount of the order. */
  from: number
  /** Either a fixed discount, or the percentage of the price that remains. */
  off?: number
  percent?: number
  /** Without `endsAt`, the coupon never expires. */
  startsAt: number
  endsAt?: number
  /** Number of coupons that are still available. */
  left: number
}

export interface HeldCoupon {
  id: string
  userId: string
  coupon: Coupon
  /** Set by the order that uses the coupon, and reset when that order is cancelled. */
  used: boolean
}

type Offer = [
  shopId: string,
  from: number,
  { off: number } | { percent: number },
  left?: number,
  /** Days of validity. An expired coupon is issued again. */
  days?: number,
]

const offers: Offer[] = [
  ['501', 50, { off: 5 }],
  ['501', 99, { off: 15 }],
  ['501', 100, { percent: 90 }, 200, 30],
  ['501', 199, { off: 50 }, 0, 7],
  ['504', 199, { off: 30 }, 300, 15],
  ['505', 79, { off: 8 }],
  ['506', 39, { off: 6 }, 500, 10],
  ['506', 100, { percent: 85 }, 80, 10],
  ['507', 200, { off: 25 }, 120, 60],
  ['508', 999, { off: 120 }, 50, 30],
  ['510', 299, { off: 40 }, 200, 20],
  ['510', 500, { percent: 80 }, 0, 20],
  ['512', 1000, { off: 100 }, 30, 5],
  ['513', 99, { off: 12 }],
  ['514', 300, { percent: 88 }, 60, 45],
]

export const isExpired = ({ endsAt }: Coupon) => endsAt !== undefined && endsAt < Date.now()

/** A coupon's discount on an amount; 0 when the coupon does not apply. */
export function couponDiscount({ from, off, percent = 100 }: Coupon, amount: number) {
  if (amount < from) return 0
  return Math.min(amount, off ?? Math.round((amount * (100 - percent)) / 100))
}

export function createCoupons(now: number) {
  const issued: Coupon[] = []
  function issue([shopId, from, offer, left = 1000, days]: Offer, startsAt: number) {
    const coupon: Coupon = {
      id: String(301 + issued.length),
      shopId,
      from: from * 100,
      ...('off' in offer ? { off: offer.off * 100 } : offer),
      startsAt,
      endsAt: days && startsAt + days * day,
      left,
    }
    issued.push(coupon)
    return coupon
  }
  const current = offers.map((offer) => issue(offer, now - 3 * day))

  const held: HeldCoupon[] = []
  const hold = (userId: string, coupon: Coupon, used = false) =>
    held.push({ id: String(9001 + held.length), userId, coupon, used })

  const ended = { startsAt: now - 40 * day, endsAt: now - 10 * day }
  for (const coupon of current.slice(0, 3)) hold('1001', coupon)
  for (const coupon of current.slice(5, 7)) hold('1001', coupon, coupon.shopId === '505')
  for (const coupon of current.slice(10, 11)) hold('1001', { ...coupon, ...ended, id: '399' })

  return {
    /** Coupons that shops currently offer. */
    get all() {
      offers.forEach((offer, index) => {
        if (isExpired(current[index]!)) current[index] = issue(offer, Date.now())
      })
      return current
    },
    held,
    byId: (id: string | undefined) => issued.find((coupon) => coupon.id === id),
    /** One of the user's own coupons. */
    heldBy: (userId: string, id: number | string | undefined) =>
      held.find((each) => each.userId === userId && each.id === String(id)),
    /** Gives the user a coupon. Returns the reason when it is refused. */
    receive(userId: string, coupon: Coupon) {
      if (isExpired(coupon)) return '优惠券已过期'
      if (held.some((each) => each.userId === userId && each.coupon.id === coupon.id))
        return '您已领取过该优惠券'
      if (!coupon.left) return '优惠券已抢光'
      coupon.left--
      hold(userId, coupon)
      return undefined
    },
  }
}
