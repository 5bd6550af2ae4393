import type { FlashSaleRow, TimeFrame } from '../../src/common/api/flashSales'
import type { FlashGoods, FlashSale } from '../../src/common/api/home'
import { timeText } from '../dates'
import { form, listPage, mall, ok, okText, recordsPage, refuse } from '../servers'

/** Flash sales, one time frame at a time. Frames that are over are not listed. */

/** The sale on the home tab: what runs now, or what comes next. */
mall.post('/api/common/activity/list', (c) => {
  const { all, items } = c.var.world.flashSales
  const sale = all[0]
  const frame = sale?.frames.find(({ endsAt }) => endsAt > Date.now())
  if (!sale || !frame) return okText(c)
  return okText(c, {
    id: sale.id,
    type: sale.framed ? 1 : 0,
    countDown: timeText(frame.endsAt),
    activityProductInfoList: items
      .filter((item) => item.frame === frame)
      .map(({ id, goods, sku, price }): FlashGoods => ({
        id,
        productImg: goods.pictures[0] ?? '',
        seckillPrice: price,
        retailPrice: sku.price,
        startTimePeriod: timeText(frame.startsAt),
        endTimePeriod: timeText(frame.endsAt),
        timeFrameId: frame.id,
      })),
  } satisfies FlashSale)
})

mall.post('/api/common/activity/listActivityTimeFrame', (c) => {
  const { activityId, pageNo, pageSize } = form(c)
  const sale = c.var.world.flashSales.all.find(({ id }) => id === String(activityId))
  if (!sale) return refuse(c, '活动不存在或已结束')
  const frames = sale.frames
    .filter(({ endsAt }) => endsAt > Date.now())
    .map(({ id, startsAt, endsAt }): TimeFrame => ({
      id: sale.framed ? id : sale.id,
      marketingId: sale.id,
      startTime: timeText(startsAt),
      endTime: timeText(endsAt),
      type: sale.framed ? 1 : 0,
    }))
  return sale.framed ? ok(c, listPage(frames, pageNo, pageSize)) : ok(c, frames[0])
})

mall.post('/api/common/activity/product/list', (c) => {
  const { activityId, timeFrameId, pageNo, pageSize } = form(c)
  const found = c.var.world.flashSales.items.filter(
    ({ saleId, frame }) =>
      saleId === String(activityId) && (!timeFrameId || frame.id === String(timeFrameId)),
  )
  const rows = found.map(({ id, goods, sku, price, stock }): FlashSaleRow => ({
    id,
    productImg: goods.pictures[0] ?? '',
    productName: goods.name,
    seckillQuantity: stock,
    retailPrice: sku.price,
    seckillPrice: price,
  }))
  return ok(c, recordsPage(rows, pageNo, pageSize))
})
