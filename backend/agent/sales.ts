/*
 * Reports a store's voucher sales per cycle, or per inviter within the running cycle. The loop at
 * the end registers both reports on both servers, and the server decides which kind of voucher is
 * counted. A handler first checks that the store is the user's own, then computes all rows and
 * cuts out the requested page. Rows without sales are dropped before paging, so the total counts
 * only rows that can be shown.
 */
import type { PromotionSales } from '../../src/common/api/sales'
import { midnightOf, inMallTime } from '../../src/common/dates'
import { oneOf, optional, unused } from '../accepts'
import { yuan } from '../money'
import { riseSince, soldLines, vouchersFor } from '../records/sales'
import type { User } from '../records/users'
import type { VoucherKind } from '../records/vouchers'
import { agent, form, listPage, promotionProxy, refuse, signedIn, type Call } from '../servers'
import { cycleAt, cycleText, membersOf, type Cycle } from './records'

/** A store's sales in the cycles of the agent programme. Each of its two servers covers one kind of vouchers. */

const before = ({ from }: Cycle) => cycleAt(from - 1)

function sales(c: Call, cycle: Cycle, kind: VoucherKind, isCounted?: (buyer: User) => boolean) {
  const { orders, shops } = c.var.world
  const shopId = shops.ofOwner(c.var.user.userId)?.id ?? ''
  // Both cycles go through the same kind and buyer filter, so the rise compares like with like.
  const soldIn = (each: Cycle) => vouchersFor(soldLines(orders.all, shopId, each, isCounted), [kind])
  const sold = soldIn(cycle)
  return {
    cycleTime: cycleText(cycle),
    tradeMoney: yuan(sold),
    eqPreTradeMoney: riseSince(soldIn(before(cycle)), sold),
  }
}
/**
 * The amount is a formatted text, and a text such as "0.00" would count as true without the
 * conversion.
 */
const hasSales = ({ tradeMoney }: PromotionSales) => Number(tradeMoney) > 0

function byCycle(c: Call, kind: VoucherKind) {
  const year = midnightOf(inMallTime(Date.now()).getUTCFullYear(), 0, 1)
  const rows: PromotionSales[] = []
  // Walks back from the running cycle while a cycle ends after 1 January. One from 20 December to
  // 18 January is still included, the one before it is not.
  for (let cycle = cycleAt(Date.now()); cycle.to > year; cycle = before(cycle))
    rows.push(sales(c, cycle, kind))
  return rows.filter(hasSales)
}

/** Sales of this cycle by the buyers' inviter. */
const byLeader = (c: Call, kind: VoucherKind) =>
  c.var.world.users.all
    .filter((user) => membersOf(c.var.world).levelOf(user) > 0)
    .map(({ userId, nickname: realName, phone }): PromotionSales => ({
      ...sales(c, cycleAt(Date.now()), kind, (buyer) => buyer.inviterId === userId),
      realName,
      phone,
    }))
    .filter(hasSales)

for (const [server, base, kind] of [
  [agent, '/dornik-agent', 'lunvar'],
  [promotionProxy, '/wexa-agent', 'promotion'],
] as const)
  for (const [path, read] of [
    ['queryBuPromotionAch', byCycle],
    ['queryBuTeamPromotionAch', byLeader],
  ] as const)
    server.post(`${base}/business/${path}`, signedIn, unused({ app: optional(oneOf('BUSINESS')) }), (c) => {
      const { businessUserId, pageNum: page, pageSize: size } = form(c)
      if (businessUserId !== c.var.user.userId) return refuse(c, '无权查看该店铺的业绩')
      const { list, pageNum, pageSize, total } = listPage(read(c, kind), page, size)
      return c.json({
        code: 200,
        success: true,
        msg: '操作成功',
        data: list,
        pageNum,
        pageSize,
        dataTol: total,
      })
    })
