import type { ShopCoupon, ShopCouponGroup } from '../../src/common/api/coupons'
import { dayText } from '../dates'
import { fenOf, yuanNumber } from '../money'
import { isExpired, type Coupon, type HeldCoupon } from '../records/catalogue/coupons'
import { isOpen } from '../records/catalogue/shops'
import { type Call, form, json, mall, ok, refuse, signedIn } from '../servers'

/** Coupons that shops offer, and those that users hold. */

const couponOf = ({ id, shopId, from, off, percent = 100, startsAt, endsAt }: Coupon): ShopCoupon => ({
  id: Number(id),
  shopId,
  type: off === undefined ? 1 : 0,
  satisfy: yuanNumber(from),
  offers: off === undefined ? percent / 10 : yuanNumber(off),
  forever: endsAt ? 0 : 1,
  startDate: dayText(startsAt),
  endDate: endsAt ? dayText(endsAt) : '',
})

function activeState({ used, coupon }: HeldCoupon) {
  if (used) return 0
  return isExpired(coupon) ? 3 : 1
}
const held = (each: HeldCoupon): ShopCoupon => ({
  ...couponOf(each.coupon),
  id: Number(each.id),
  activeState: activeState(each),
})

/** Groups coupons by shop. */
function byShop(c: Call, coupons: ShopCoupon[]) {
  const shopIds = [...new Set(coupons.map(({ shopId }) => shopId))]
  return shopIds.flatMap((shopId): ShopCouponGroup[] => {
    const shop = c.var.world.shops.byId(shopId)
    if (!shop) return []
    const own = coupons.filter((coupon) => coupon.shopId === shopId)
    return [{ shopId, shopName: shop.name, logoUrl: shop.logo, coupons: own }]
  })
}

/** Closed shops offer no coupons. */
function isOffered(c: Call, { shopId }: Coupon) {
  const shop = c.var.world.shops.byId(shopId)
  return shop !== undefined && isOpen(shop)
}

/** Without a shop id, returns the coupons of all shops. */
mall.post('/api/omryCoupons/getAllCoupons', json, (c) => {
  const { id } = form(c)
  const offered = c.var.world.coupons.all.filter(
    (coupon) => isOffered(c, coupon) && (!id || coupon.shopId === String(id)),
  )
  return ok(
    c,
    byShop(
      c,
      offered.map((coupon) => ({ ...couponOf(coupon), receiveState: coupon.left ? 0 : 1 })),
    ),
  )
})

const isOtherUser = (c: Call) => String(form(c).userId) !== c.var.user.userId

mall.post('/api/omryCoupons/userReceive', json, signedIn, (c) => {
  if (isOtherUser(c)) return refuse(c, '用户与登录账号不符')
  const { coupons } = c.var.world
  const coupon = coupons.byId(String(form(c).couponId))
  if (coupon && !isOffered(c, coupon)) return refuse(c, '店铺已停止营业')
  const refusal = coupon ? coupons.receive(c.var.user.userId, coupon) : '优惠券不存在'
  return refusal ? refuse(c, refusal) : ok(c, null, '领取成功')
})

const ofUser = (c: Call) => c.var.world.coupons.held.filter(({ userId }) => userId === c.var.user.userId)

mall.post('/api/omryCoupons/userCoupons', json, signedIn, (c) => {
  if (isOtherUser(c)) return refuse(c, '用户与登录账号不符')
  const state = String(form(c).activeState ?? '-1')
  const found = ofUser(c)
    .map(held)
    .filter((coupon) => state === '-1' || String(coupon.activeState) === state)
  return ok(c, byShop(c, found))
})

/** Coupons that an order can use: those of its shops whose minimum is reached. Flash sales accept none. */
mall.post('/api/user/coupons/place-order/list', json, signedIn, (c) => {
  const {
    storeCoupons = [],
    couponQueryType,
    purchaseType,
  } = form<{
    storeCoupons: { shopId: string; orderAmount: number | string }[]
    couponQueryType: string
    purchaseType: string
  }>(c)
  const applies = ({ coupon }: HeldCoupon) => {
    const order = storeCoupons.find(({ shopId }) => String(shopId) === coupon.shopId)
    return (
      purchaseType !== 'FLASH_SALE_PRODUCT' && order !== undefined && fenOf(order.orderAmount) >= coupon.from
    )
  }
  const found = ofUser(c).filter(
    (each) => activeState(each) === 1 && applies(each) === (couponQueryType !== 'UNAVAILABLE'),
  )
  return ok(c, byShop(c, found.map(held)))
})
