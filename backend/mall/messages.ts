/*
 * Builds a user's order messages from the orders themselves on every request, so there is no list
 * of messages to keep up to date. Only the read marks are stored, apart from the orders, and they
 * refer to messages by id. Both routes go through messagesFor, which limits them to the signed-in
 * user's own orders.
 */
import type { NoticeRecord } from '../../src/common/api/messages'
import { oneOf, unused } from '../accepts'
import { day, timeText } from '../dates'
import { yuan } from '../money'
import { picture } from '../pictures'
import { codePoints } from '../records/catalogue/emoji'
import { dueOf, type Order } from '../records/order'
import { recordsOf } from '../records/recordsOf'
import { form, listPage, mall, mall2, ok, ownUser, refuse, signedIn, type Call } from '../servers'

/** Messages about a user's own orders. */

/** Ids of read messages, and the time until which all messages count as read. */
const readOf = recordsOf(() => ({ until: Date.now() - 2 * day, ids: new Set<string>() }))

/**
 * Keeps the time as a number for sorting and for comparing with "until"; the text form is made
 * only for the page that is sent.
 */
interface Message extends Omit<NoticeRecord, 'status' | 'cTime'> {
  at: number
}

/**
 * The id joins the order number and the event, as in "123-paid", so it is the same on each request
 * and a read mark keeps pointing to its message.
 */
function messagesAbout(order: Order): Message[] {
  const goods = order.shops[0]?.lines[0]?.goods.name ?? ''
  // An event that has not happened has no time and yields an empty array, which flat() removes at
  // the end.
  const messageAt = (what: string, at: number | undefined, sign: string, title: string, text: string) =>
    at === undefined
      ? []
      : [
          {
            id: `${order.number}-${what}`,
            title,
            iconAddress: picture.sign(codePoints(sign)),
            infos: `<p>${text}</p><p>商品：${goods}</p><p>订单编号：${order.number}</p>`,
            at,
          },
        ]
  const [shop] = order.shops
  return [
    messageAt(
      'paid',
      order.paidAt,
      '💰',
      '订单支付成功',
      `您的订单已支付 ¥${yuan(dueOf(order))}，商家正在准备。`,
    ),
    messageAt(
      'sent',
      shop?.parcels[0]?.journey.at(-1)?.at,
      '🚚',
      '订单已发货',
      '您购买的商品已经发出，请留意物流信息。',
    ),
    messageAt('received', shop?.receivedAt, '📦', '订单已签收', '感谢您的购买，欢迎评价这次购物。'),
    messageAt('refunded', shop?.refundedAt, '🧾', '退款成功', '退款已原路退回，请留意账户变动。'),
  ].flat()
}

const messagesFor = (c: Call) =>
  c.var.world.orders
    .of(c.var.user)
    .flatMap(messagesAbout)
    .sort((a, b) => b.at - a.at)

mall2.post(
  '/api/common/noticeInfo/selectNoticeDetail',
  signedIn,
  ownUser('userId'),
  unused({ language: oneOf('zh') }),
  (c) => {
    const { pageNum, pageSize } = form(c)
    const read = readOf(c.var.world)
    const { list, hasNextPage } = listPage(messagesFor(c), pageNum, pageSize)
    // A message counts as read if it is older than "until" or was marked by id. "at" is taken out
    // so that the number does not reach the response.
    const shown = list.map(({ at, ...message }): NoticeRecord => ({
      ...message,
      status: at < read.until || read.ids.has(message.id) ? 1 : 0,
      cTime: timeText(at),
    }))
    return ok(c, { list: shown, hasNextPage })
  },
)

mall.post(
  '/api/common/noticeInfo/updateNoticeStatus',
  signedIn,
  ownUser('userId'),
  unused({ status: oneOf(1) }),
  (c) => {
    // Searching the user's own messages first keeps made-up ids out of the stored set.
    const found = messagesFor(c).find(({ id }) => id === form(c).noticeId)
    if (!found) return refuse(c, '消息不存在')
    readOf(c.var.world).ids.add(found.id)
    return ok(c)
  },
)
