import type { MealOrder as OrderReply } from '../../src/common/api/mealOrders'
import { timeText } from '../dates'
import { yuanNumber } from '../money'
import { channels, pointsFor, worthOfCoupons, type MealOrder } from './records'

/** Coupons are counted in hundredths. */
export const countOf = (hundredths: number) => hundredths / 100

/** Whether the order is paid, or will be paid, with points or coupons, or was received from a friend. */
const isWithoutMoney = ({ channel, offer }: MealOrder) => channel === 5 || channel === 8 || Boolean(offer)

/** An order in the format of the app. */
export function orderView(order: MealOrder): OrderReply {
  const { number, kind, restaurant, amount, channel, paidAt, cancelledAt, won, used, offer } = order
  const { id, name, logo, dishes, address, couponPrice } = restaurant
  return {
    id: number,
    buyOrderNo: number,
    payState: paidAt ? 'PAID' : cancelledAt ? 'PAY_CANCEL' : 'UNPAID',
    sellOrderNo: offer,
    shopId: id,
    shopName: name,
    shopAvatar: dishes[0]?.photo,
    logoUrl: logo,
    shopAddress: address,
    productName: `${name}餐券`,
    price: yuanNumber(couponPrice),
    amount: yuanNumber(isWithoutMoney(order) ? 0 : amount),
    orderAmount: kind === 'TO_BUY_ORDER' ? yuanNumber(amount) : undefined,
    bonusPoints: channel === 5 ? pointsFor(amount) : undefined,
    consumeCouponNum: used ? countOf(used) : undefined,
    buyCouponNum: countOf(won),
    buyCouponTotal: yuanNumber(worthOfCoupons(won, restaurant)),
    payChannel: channel && channels[channel].key,
    createdTime: timeText(order.createdAt),
    payTime: timeText(paidAt),
    expireTime: timeText(order.expiresAt),
  }
}
