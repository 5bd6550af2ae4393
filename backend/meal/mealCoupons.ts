import type {
  CouponBatch,
  CouponOffer,
  HeldCoupons,
  MealUser,
  OfferedCoupons,
} from '../../src/common/api/mealCoupons'
import { maskedPhone } from '../../src/common/texts/text'
import { accepts, count, id, money, optional, text, wrongField } from '../accepts'
import { timeText } from '../dates'
import { fenOf, yuanNumber } from '../money'
import { form, meal, mealSignedIn, ok, once, recordsPage, refuse, type Call } from '../servers'
import { countOf } from './orderView'
import { mealsOf } from './mealsOf'
import { worthOfCoupons, type MealOrder } from './records'
import { restaurantOf, restaurants, type Restaurant } from './restaurants'
import { idOf, userWithId } from './signIn'

/** Coupons that users hold, give to each other and offer for sale. */

const shop = ({ id, name, logo, address }: Restaurant) => ({
  shopId: id,
  shopName: name,
  logoUrl: logo,
  shopAddress: address,
})

meal.post('/pageHoldMealTicket/1', mealSignedIn, (c) => {
  const { heldBy } = mealsOf(c.var.world)
  const rows = restaurants.flatMap((restaurant): HeldCoupons[] => {
    const held = heldBy(c.var.user, restaurant)
    const worth = yuanNumber(worthOfCoupons(held, restaurant))
    return held ? [{ ...shop(restaurant), mealTicketNum: countOf(held), mealTicketAmount: worth }] : []
  })
  return ok(c, recordsPage(rows, form(c).pageNo, form(c).pageSize))
})

meal.post('/detailHoldMealTicketList/1', mealSignedIn, (c) => {
  const { shopId, pageNo, pageSize } = form(c)
  const { batchesOf, canPublish } = mealsOf(c.var.world)
  const restaurant = restaurantOf(shopId)
  const batches = restaurant ? batchesOf(c.var.user, restaurant) : []
  const rows = batches
    .sort((a, b) => b.createdAt - a.createdAt)
    .map((batch): CouponBatch => ({
      ...shop(batch.restaurant),
      buyOrderNo: batch.number,
      type: batch.kind,
      productId: `P${batch.restaurant.id}`,
      mealTicketId: `T${batch.number}`,
      mealTicketPrice: yuanNumber(batch.restaurant.couponPrice),
      mealTicketNum: countOf(batch.left),
      mealTicketValue: yuanNumber(worthOfCoupons(batch.left, batch.restaurant)),
      createTime: timeText(batch.paidAt),
      isExpire: canPublish(batch),
    }))
  return ok(c, recordsPage(rows, pageNo, pageSize))
})

/** Other users see only as much of a phone number as they need to recognise its owner. */
meal.post('/getUserInfoById/1', mealSignedIn, (c) => {
  const user = userWithId(c, form(c).id)
  if (!user) return ok(c)
  const { nickname, phone, avatar } = user
  return ok(c, { id: idOf(user), nickName: nickname, phone: maskedPhone(phone), avatar } satisfies MealUser)
})

type NewOffer = CouponOffer & { userAvatar: string }
const offerRules = {
  couponShareId: id,
  couponId: id,
  buyOrderNo: id,
  couponNum: count,
  couponLocation: optional(text),
  couponTotal: money,
  userAvatar: optional(text),
  shopName: text,
  price: money,
  shopId: id,
  logoUrl: optional(text),
}
const shareFields = accepts<NewOffer>({ ...offerRules, couponShareUserId: id, couponShareUserName: text })
const publishFields = accepts<Omit<NewOffer, 'couponShareUserId' | 'couponShareUserName'>>(offerRules)

const offer = (answer: (c: Call, batch: MealOrder, input: Partial<CouponOffer>) => Response) => (c: Call) => {
  const request = form<CouponOffer>(c)
  const batch = mealsOf(c.var.world).orders.find(({ number }) => number === request.buyOrderNo)
  if (batch?.user !== c.var.user) return refuse(c, '餐券不存在')
  const total = worthOfCoupons(Number(request.couponNum) * 100, batch.restaurant)
  const wrong = wrongField({ couponTotal: fenOf(request.couponTotal) === total })
  return wrong ? refuse(c, wrong) : answer(c, batch, request)
}

meal.post(
  '/couponShare/1',
  mealSignedIn,
  shareFields,
  once,
  offer((c, batch, { couponNum, couponShareUserId }) => {
    const receiver = userWithId(c, couponShareUserId)
    if (!receiver) return refuse(c, '用户不存在')
    if (receiver === c.var.user) return refuse(c, '不能分享给自己')
    const newOffer = { user: c.var.user, batch, count: Number(couponNum) * 100, receiver }
    const made = mealsOf(c.var.world).offer(newOffer)
    return typeof made === 'string' ? refuse(c, made) : ok(c)
  }),
)

meal.post(
  '/couponPublish/1',
  mealSignedIn,
  publishFields,
  once,
  offer((c, batch, { couponNum }) => {
    const meals = mealsOf(c.var.world)
    const newOffer = { user: c.var.user, batch, count: Number(couponNum) * 100 }
    if (!meals.canPublish(batch)) return refuse(c, '该订单暂时无法发布，7个工作日后才可发布。')
    const made = meals.offer(newOffer)
    return typeof made === 'string' ? refuse(c, made) : ok(c)
  }),
)

meal.post('/couponSharePage/1', mealSignedIn, (c) => {
  const { sellOrderType, pageNo, pageSize } = form(c)
  const rows = mealsOf(c.var.world)
    .offers.filter(({ user, kind }) => user === c.var.user && kind === sellOrderType)
    .sort((a, b) => b.createdAt - a.createdAt)
    .map(({ id, batch: { restaurant }, status, count, createdAt, paidAt, receiver }): OfferedCoupons => ({
      id,
      shopName: restaurant.name,
      logoUrl: restaurant.logo,
      orderStatus: status,
      couponNum: countOf(count),
      price: yuanNumber(restaurant.couponPrice),
      couponTotal: yuanNumber(worthOfCoupons(count, restaurant)),
      couponLocation: restaurant.address,
      createdTime: timeText(createdAt),
      payTime: timeText(paidAt),
      ...(receiver && { userId: idOf(receiver), userName: receiver.nickname }),
    }))
  return ok(c, recordsPage(rows, pageNo, pageSize))
})
