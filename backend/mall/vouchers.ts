import type { VoucherAccount, VoucherDeduction, VoucherEntry } from '../../src/common/api/vouchers'
import { openPaths } from '../../src/common/api/openPaths'
import { count, oneOf, text, unused } from '../accepts'
import { timeText } from '../dates'
import { byGiver, voucherKinds, type VoucherEntry as Entry } from '../records/vouchers'
import {
  form,
  json,
  mall,
  mall2,
  ok,
  recordsPage,
  refuse,
  signedIn,
  voucherPartner,
  type Call,
} from '../servers'

/** Users' pick-up vouchers: balance, income and spending. */

mall2.post(openPaths.vouchers.queryVoucherBalance, signedIn, (c) => {
  const { lunvar, promotion } = c.var.user.vouchers
  return ok(c, { data: { pirnAvailableBalance: lunvar, tobruAvailableBalance: promotion } })
})

const shopName = (c: Call, shopId: string | undefined) => c.var.world.shops.byId(shopId)?.name

const entry = (c: Call, amount: number, { orderNumber, goodsName, shopId, at }: Entry): VoucherEntry => ({
  orderId: orderNumber,
  goodName: goodsName,
  amount,
  shopName: shopName(c, shopId),
  createdTime: timeText(at),
})

/** Entries between two times, visible only to their owner. */
function entriesPage(c: Call, entries: Entry[], from: string | undefined, to: string | undefined) {
  const { phone, pageNo, pageSize } = form(c)
  if (phone !== c.var.user.phone) return refuse(c, '手机号与登录账号不符')
  const found = entries.filter(({ at }) => {
    const time = timeText(at).replace(' ', 'T')
    return (!from || time >= from) && (!to || time <= to)
  })
  const rows = found.map((each) => entry(c, Math.abs(each.amount), each))
  return ok(c, { page: recordsPage(rows, pageNo, pageSize) })
}

/** An order may have used vouchers of several shops, but is one entry. */
const byOrder = (entries: Entry[]) =>
  [...new Set(entries.map(({ orderNumber }) => orderNumber))].flatMap((number) => {
    const [first, ...rest] = entries.filter(({ orderNumber }) => orderNumber === number)
    return first ? [{ ...first, amount: rest.reduce((sum, { amount }) => sum + amount, first.amount) }] : []
  })

const accountFields = unused({
  pageNo: oneOf(1),
  pageSize: count,
  phone: text,
  beginTime: text,
  endTime: text,
})

for (const kind of voucherKinds) {
  const of = (c: Call) => c.var.user.vouchers.of(kind)

  mall.post(openPaths.vouchers[kind].listAccounts, json, signedIn, accountFields, (c) =>
    ok(c, {
      balanceDetailVo: byGiver(of(c))
        .filter(({ amount }) => amount)
        .map(({ shopId, amount }): VoucherAccount => ({
          shopId,
          shopName: shopName(c, shopId),
          availableBalance: amount,
        })),
    }),
  )
  mall.post(openPaths.vouchers[kind].listReceived, json, signedIn, (c) => {
    const { arrivalBeginTime, arrivalEndTime } = form(c)
    const received = of(c).filter(({ amount }) => amount > 0)
    return entriesPage(c, received, arrivalBeginTime, arrivalEndTime)
  })
  mall.post(openPaths.vouchers[kind].listSpent, json, signedIn, (c) => {
    const { beginTime, endTime } = form(c)
    const spent = of(c).filter(({ amount }) => amount < 0)
    return entriesPage(c, byOrder(spent), beginTime, endTime)
  })
}

/** The partner authenticates the mall by a token, and identifies orders by their number. */
voucherPartner.post('/', (c) => {
  if (c.req.header('authorization') !== `Bearer ${c.var.settings.APP_VOR_TOKEN}`)
    return refuse(c, '无权访问', 401)
  if (c.req.header('service') !== '/gwqConsumptionLog/1') return refuse(c, '服务暂未开放', 404)
  const { orderId = '', type } = form<{ orderId: string; type: 0 | 1 }>(c)
  const order = c.var.world.orders.byNumber(orderId)
  if (!order) return refuse(c, '订单不存在')
  const rspList = order.buyer.vouchers
    .of(type === 0 ? 'lunvar' : 'promotion')
    .filter(({ orderNumber, amount }) => orderNumber === orderId && amount < 0)
    .map(({ shopId, amount }): VoucherDeduction => ({
      orderId,
      shopName: shopName(c, shopId),
      amount: -amount,
    }))
  return ok(c, { rspList })
})
