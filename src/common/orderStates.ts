/** Texts of the codes in which servers send states; a code may come as a number or as a text. */
type CodeTable = Record<string, string>

/** A member's order. */
export const userOrderStatus: CodeTable = {
  0: '待付款',
  3: '待发货',
  4: '待收货',
  5: '待评价',
  6: '已评价',
  7: '退款成功',
  8: '申请退款',
  11: '退款中',
  12: '待配送',
}

/** The same order as the shop sees it. */
export const shopOrderStatus: CodeTable = {
  0: '待付款',
  1: '待确认',
  2: '已付现金',
  3: '待发货',
  4: '已发货',
  5: '已完成',
  6: '已完成',
  7: '退款成功',
  8: '申请退款',
  11: '退款中',
}

/** An order that the buyer fetches himself. */
export const pickupOrderStatus: CodeTable = {
  0: '待付款',
  4: '待自提',
  5: '已完成',
}

/** What an order was paid with. These are no codes of the pay sheet. */
export const paymentChannelNames: CodeTable = {
  1: '微信',
  2: '支付宝',
  3: 'paypal',
  4: '提货劵兑换',
  5: '线下付款',
  6: '微信+提货劵',
  7: '支付宝+提货劵',
  8: '微信+贝',
  9: '支付宝+贝',
  10: '提货劵',
  11: '支付宝+提货劵',
  12: '微信+提货劵',
  13: 'Tavix付',
}

/** A shop's goods. */
export const goodsShelfStatus: CodeTable = {
  0: '下架中',
  1: '上架中',
  2: '审核中',
  3: '未通过',
}

/** The text of an order's state; nothing for a code that the table lacks. */
export const orderStateText = (
  table: CodeTable,
  state: number | string,
  /** How the goods reach the buyer; 1: he fetches them. */
  wlStatus?: number | string,
) => (Number(wlStatus) === 1 && Number(state) === 4 ? '待自提' : table[state])
