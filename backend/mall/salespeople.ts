import type {
  Performance,
  PerformancePeriod,
  RecruitmentInfo,
  Reward,
  RewardWithdrawal,
} from '../../src/common/api/salespeople'
import { midnight, midnightOf, inMallTime, readDate } from '../../src/common/dates'
import { count, text, unused } from '../accepts'
import { day, hour, timeText } from '../dates'
import { yuan } from '../money'
import { dueOf, isQuickSale, type Order } from '../records/order'
import { commissionOf, onlyLine } from '../records/quickSales'
import { recordsOf } from '../records/recordsOf'
import type { User } from '../records/users'
import type { World } from '../records/world'
import { type Call, form, json, listPage, mall, ok, refuse, signedIn } from '../servers'

/** Salespeople of shops: recruitment, shared goods, sales and earnings. */

interface Share {
  salesmanId: string
  productId: string
  at: number
}

const beginnings = [
  ['516', '卖自己相信的好东西', 38],
  ['505', '把家乡的味道，带给更多人', 21],
  ['502', '家门口的好店，等你一起开口', 9],
] as const

function createSales(world: World) {
  const now = Date.now()
  const promoted = world.goods.all.filter(
    ({ productType, state }) => productType === 3 && state === 'selling',
  )
  const shares = promoted.flatMap(({ id }, place) =>
    Array.from({ length: (place * 5) % 7 }, (_, time): Share => ({
      salesmanId: '1004',
      productId: id,
      at: now - (place * 3 + time * 9) * day - hour,
    })),
  )
  const recruitments = beginnings.map(([shopId, line, sellers], index) => ({
    id: String(index + 1),
    shopId,
    line,
    sellers,
    applicants: new Set<User>(),
  }))
  return { shares, recruitments }
}
export const salesOf = recordsOf(createSales)

mall.post('/api/sell/share', json, signedIn, unused({ shareIdentity: count }), (c) => {
  const { salesmanId, productId } = form(c)
  if (!salesmanId || !productId) return refuse(c, '分享信息不完整')
  salesOf(c.var.world).shares.push({ salesmanId, productId, at: Date.now() })
  return ok(c)
})

const recruitmentBy = (c: Call, holds: Partial<Record<'id' | 'shopId', string>>) =>
  salesOf(c.var.world).recruitments.find(
    ({ id, shopId }) => id === String(holds.id) || shopId === String(holds.shopId),
  )

mall.post('/api/salesPerson/recruitment/info', (c) => {
  const found = recruitmentBy(c, { id: form(c).recruitmentId })
  const shop = c.var.world.shops.byId(found?.shopId)
  if (!found || !shop) return refuse(c, '招聘已结束')
  return ok<RecruitmentInfo>(c, {
    recruitmentId: found.id,
    shopId: shop.id,
    shopName: shop.name,
    logoUrl: shop.logo,
    salesmanNum: found.sellers + found.applicants.size,
    recruitmentContent: `<p><b>${found.line}</b></p><p>分享店里的好物，朋友下单并确认收货后，你就能拿到奖励。</p><p>你需要做的：</p><ul><li>挑自己用过、愿意推荐的商品</li><li>如实介绍，不夸大</li><li>有空时回答朋友的问题</li></ul><p>时间自由，不压货，不收费用。</p>`,
  })
})

mall.post('/api/salesPerson/apply', json, signedIn, unused({ shopName: text }), (c) => {
  const found = recruitmentBy(c, { shopId: form(c).shopId })
  if (!found) return refuse(c, '招聘已结束')
  if (found.applicants.has(c.var.user)) return refuse(c, '您已提交过申请，请等待店铺联系您')
  found.applicants.add(c.var.user)
  return ok(c, null, '申请已提交')
})

/** Filters by the requested period. */
function isWithin(period: Partial<PerformancePeriod>) {
  const now = inMallTime(Date.now())
  const month = (by: number) => midnightOf(now.getUTCFullYear(), now.getUTCMonth() + by, 1)
  const spans: Record<number, () => [from: number, to: number]> = {
    1: () => [midnight(Date.now()), Infinity],
    2: () => [month(0), Infinity],
    3: () => [month(-1), month(0)],
    4: () => {
      const { startDate, endDate } = period as { startDate?: string; endDate?: string }
      return [Number(readDate(startDate) ?? 0), midnight(Number(readDate(endDate) ?? Date.now()), 1)]
    },
  }
  const [from, to] = spans[Number(period.type)]?.() ?? [0, Infinity]
  return (at: number | undefined) => at !== undefined && at >= from && at < to
}

const soldBy = (c: Call) =>
  c.var.world.orders.all.filter(
    (order) => isQuickSale(order) && order.salesman === c.var.user && order.paidAt,
  )
const receivedAt = (order: Order) => onlyLine(order).shop.receivedAt
const pageOf = <Row>(c: Call, rows: Row[]) => listPage(rows, form(c).pageNum, form(c).pageSize).list

mall.post('/api/sell/query-performance', json, signedIn, (c) => {
  const isAsked = isWithin(form<PerformancePeriod>(c))
  const sold = soldBy(c)
  const settled = sold.filter((order) => isAsked(receivedAt(order)))
  const shares = salesOf(c.var.world).shares.filter(({ salesmanId }) => salesmanId === c.var.user.userId)
  return ok<Performance>(c, {
    shareCount: shares.filter(({ at }) => isAsked(at)).length,
    orderCount: sold.filter(({ paidAt }) => isAsked(paidAt)).length,
    settleCount: settled.length,
    settlePerformance: yuan(settled.reduce((sum, order) => sum + dueOf(order), 0)),
  })
})

/** Sales with a commission, newest first. */
const rewardedOf = (c: Call) =>
  soldBy(c)
    .filter((order) => receivedAt(order) && commissionOf(order))
    .sort((a, b) => receivedAt(b)! - receivedAt(a)!)

mall.post('/api/sell/query-rewardDetail', json, signedIn, (c) => {
  const isAsked = isWithin(form<PerformancePeriod>(c))
  return ok(
    c,
    pageOf(
      c,
      rewardedOf(c).filter((order) => isAsked(receivedAt(order))),
    ).map((order): Reward => ({
      imageUrl: onlyLine(order).line.sku.picture,
      userName: order.buyer.nickname,
      bonusTime: timeText(receivedAt(order)),
      amount: yuan(commissionOf(order)),
    })),
  )
})

/** States of manually paid rewards, newest first. */
const payouts = [1, 0, 106, 2, 102, 3]

mall.post('/api/sell/query-withdraw-record', json, signedIn, (c) => {
  const withdrawals = rewardedOf(c).map((order, place): RewardWithdrawal => ({
    status: payouts[place % payouts.length]!,
    applyTime: timeText(receivedAt(order)),
    amount: yuan(commissionOf(order)),
  }))
  return ok(c, pageOf(c, withdrawals))
})
