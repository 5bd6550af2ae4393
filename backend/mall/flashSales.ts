import type { FlashSaleRow, TimeFrame } from '../../src/common/api/flashSales'
import type { FlashGoods, FlashSale } from '../../src/common/api/home'
import { timeText } from '../dates'
import { type Call, form, json, listPage, mall, ok, okText, recordsPage, refuse } from '../servers'

/** Flash sales by time frame. */

/** The sale on the home tab: the current time frame or the next one. */
mall.post('/api/common/activity/list', json, (c) => {
  const [sale] = c.var.world.flashSales.all
  const frame = sale?.frames.find(({ endsAt }) => endsAt > Date.now())
  if (!sale || !frame) return okText(c)
  return okText(c, {
    id: sale.id,
    type: sale.framed ? 1 : 0,
    countDown: timeText(frame.endsAt),
    activityProductInfoList: frame.items.map(({ id, goods, sku, price }): FlashGoods => ({
      id,
      productImg: goods.pictures[0] ?? '',
      productName: goods.name,
      seckillPrice: price,
      retailPrice: sku.price,
      startTimePeriod: timeText(frame.startsAt),
      endTimePeriod: timeText(frame.endsAt),
      timeFrameId: frame.id,
    })),
  } satisfies FlashSale)
})

const saleOf = (c: Call) => c.var.world.flashSales.all.find(({ id }) => id === String(form(c).activityId))

/** All time frames of the day, including past ones. */
mall.post('/api/common/activity/listActivityTimeFrame', json, (c) => {
  const { pageNo, pageSize } = form(c)
  const sale = saleOf(c)
  if (!sale) return refuse(c, '活动不存在或已结束')
  const frames = sale.frames.map(({ id, startsAt, endsAt }): TimeFrame => ({
    id: sale.framed ? id : sale.id,
    marketingId: sale.id,
    startTime: timeText(startsAt),
    endTime: timeText(endsAt),
    type: sale.framed ? 1 : 0,
  }))
  return sale.framed ? ok(c, listPage(frames, pageNo, pageSize)) : ok(c, frames[0])
})

mall.post('/api/common/activity/product/list', json, (c) => {
  const { timeFrameId, pageNo, pageSize } = form(c)
  const frames = saleOf(c)?.frames ?? []
  const frame = timeFrameId ? frames.find(({ id }) => id === String(timeFrameId)) : frames[0]
  const rows = (frame?.items ?? []).map(({ id, goods, sku, price, stock }): FlashSaleRow => ({
    id,
    productImg: goods.pictures[0] ?? '',
    productName: goods.name,
    seckillQuantity: stock,
    retailPrice: sku.price,
    seckillPrice: price,
  }))
  return ok(c, recordsPage(rows, pageNo, pageSize))
})
