import type { VoucherSales } from '../../src/common/api/sales'
import { midnight, midnightOf, inMallTime } from '../../src/common/dates'
import { timeText } from '../dates'
import { yuan } from '../money'
import { voucherIncome } from '../records/book'
import { riseSince, soldLines, vouchersFor } from '../records/sales'
import { form, json, listPage, mall, ok, refuse, signedIn } from '../servers'

/** Returns the start of the day, month or year that is `by` steps after the given time. */
const steps: Record<string, (time: number, by: number) => number> = {
  1: midnight,
  2: (time, by) => midnightOf(inMallTime(time).getUTCFullYear(), inMallTime(time).getUTCMonth() + by, 1),
  3: (time, by) => midnightOf(inMallTime(time).getUTCFullYear() + by, 0, 1),
}

/** "2026" and "2026.05.20 00:00:00" */
function dateIn(text = '') {
  const [year = NaN, month = 1, date = 1] = (text.trim().split(/\s+/)[0] ?? '').split('.').map(Number)
  return midnightOf(year, month - 1, date)
}

mall.post('/api/appAchievement/appIncomeList', json, signedIn, (c) => {
  const { world, user } = c.var
  const sent = form(c)
  const shop = world.shops.ofOwner(user.userId)
  if (!shop || shop.id !== sent.shopId) return refuse(c, '店铺不存在')
  const begin = dateIn(sent.statisticalBeginTime)
  const end = dateIn(sent.statisticalEndTime)
  const step = steps[String(sent.statisticalType)]
  if (!step || Number.isNaN(begin) || Number.isNaN(end)) return refuse(c, '统计时间有误')

  const soldIn = (from: number) => soldLines(world.orders.all, shop.id, { from, to: step(from, 1) })
  const first = Math.min(...world.orders.all.map(({ createdAt }) => createdAt))
  const rows: VoucherSales[] = []
  for (let from = step(end, 0); from >= step(begin, 0) && step(from, 1) > first; from = step(from, -1)) {
    const lines = soldIn(from)
    const sold = vouchersFor(lines)
    if (!sold) continue
    rows.push({
      statisticalTime: timeText(from),
      gwqTotalAmount: yuan(sold),
      totalRevenueFranchiseStores: yuan(voucherIncome(lines)),
      turnoverRateRise: riseSince(vouchersFor(soldIn(step(from, -1))), sold),
    })
  }
  const { list, pages, pageNum } = listPage(rows, sent.pageNo, sent.pageSize)
  return ok(c, { list, isLastPage: Number(pageNum) >= pages })
})
