import { afterSaleStates } from '../../src/common/orders/afterSales'
import { orderStates } from '../../src/common/orders/states'
import { openPaths } from '../../src/common/api/openPaths'
import { giveUp, sendBack, takeToMall } from '../records/afterSales'
import { type Call, form, json, mall, ok, once, refuse, signedIn } from '../servers'
import { afterSaleRecord, afterSaleSummary } from './orderViews'

/** After-sales cases of buyers. */

mall.post('/api/afterSale/list', json, signedIn, (c) => {
  const { pageNo = 1, pageSize = 10 } = form<{ pageNo: number; pageSize: number }>(c)
  const own = c.var.world.afterSales.of(c.var.user).filter(({ order }) => !order.isPurchase)
  return ok(c, own.slice((pageNo - 1) * pageSize, pageNo * pageSize).map(afterSaleSummary))
})

interface Sent {
  afterSaleType: number
  afterSaleCredentials: string[]
  details: string
  orderNo: string
  reason: string
  refundType: number
}

mall.post('/api/afterSale/apply', json, signedIn, once, (c) => {
  const { world, user } = c.var
  const { orderNo, refundType, afterSaleType, reason = '', details = '', ...sent } = form<Sent>(c)
  const pictures = sent.afterSaleCredentials ?? []
  if (!pictures.length) return refuse(c, '请上传凭证图片')
  for (const order of world.orders.of(user)) {
    for (const shop of order.shops) {
      const lines = shop.lines.filter(({ number }) =>
        refundType === 1 ? shop.serialNumber === orderNo : number === orderNo,
      )
      if (!lines.length) continue
      const returns = afterSaleType === 0 && shop.state !== orderStates.toShip
      const sale = world.afterSales.apply({ order, shop, lines, returns, reason, details, pictures })
      return sale ? ok(c, null, '申请成功') : refuse(c, '该订单已申请售后或不支持售后')
    }
  }
  return refuse(c, '订单不存在')
})

const ownCase = (c: Call) => {
  const sale = c.var.world.afterSales.byNumber(form(c).afterSaleNo)
  return sale?.order.buyer === c.var.user ? sale : undefined
}

mall.post('/api/afterSale/selectDetails', json, signedIn, (c) => {
  const sale = ownCase(c)
  return sale ? ok(c, afterSaleRecord(c.var.world, sale)) : refuse(c, '售后单不存在')
})

mall.post(openPaths.orders.updateAfterSaleStatus, json, signedIn, (c) => {
  const sale = ownCase(c)
  if (!sale) return refuse(c, '售后单不存在')
  const {
    status,
    deliveryName = '',
    deliveryNo = '',
  } = form<{
    status: number
    deliveryName: string
    deliveryNo: string
  }>(c)
  const moved =
    status === afterSaleStates.cancelled
      ? giveUp(sale)
      : status === afterSaleStates.sentBack
        ? deliveryNo !== '' && sendBack(sale, deliveryName, deliveryNo)
        : (status === afterSaleStates.withMall || status === afterSaleStates.goodsWithMall) &&
          takeToMall(sale)
  return moved ? ok(c) : refuse(c, '售后状态已变化，请刷新后再试')
})
