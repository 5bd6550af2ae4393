/** Texts of the codes in which servers send states; a code may come as a number or as a text. */
export type CodeTable = Record<string, string>

/** How far an order is, or a line of it that goes its own way. */
export const orderStates = {
  toPay: 0,
  /** A quick sale waits until its store has bought the goods in. */
  toConfirm: 1,
  toShip: 3,
  /** On the way, or waiting at the shop to be fetched. */
  toReceive: 4,
  received: 5,
  evaluated: 6,
  refunded: 7,
  refundAsked: 8,
  refunding: 11,
  /** The mall has turned its after-sales case down. */
  closed: 12,
} as const
export type OrderState = (typeof orderStates)[keyof typeof orderStates]

/** The goods have left the shop. */
export const sentStates: number[] = [orderStates.toReceive, orderStates.received, orderStates.evaluated]
export const refundStates: number[] = [orderStates.refunded, orderStates.refundAsked, orderStates.refunding]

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

/** The same on the order's own page. */
export const bannerStates: CodeTable = { ...userOrderStatus, 1: '待确认', 8: '申请售后', 12: '售后关闭' }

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

/** A line of an order, which can go its own way. */
export const lineStates: CodeTable = {
  0: '待支付',
  3: '待发货',
  4: '待收货/已发货',
  5: '已完成/未评价',
  6: '已评价',
  7: '退款成功',
  8: '申请售后',
  11: '退款售后',
  12: '售后关闭',
}

/** The order in its shop's list, and a line of it on the order's own page. */
export const shopListStates: CodeTable = {
  ...lineStates,
  1: '待上级确认',
  8: '申请退款',
  12: '售后已关闭',
}

/** The order on its shop's own page. */
export const shopDetailStates: CodeTable = {
  ...lineStates,
  1: '待确认',
  2: '已付现金',
  8: '申请退款',
}

/** An order that a franchise store sends: it does nothing for one in another state. */
export const storeOrderStatus: CodeTable = {
  3: '待发货',
  4: '已发货',
  5: '已完成',
  6: '已完成',
}

/** What a franchise store has bought, in its list and its supplier's: of refunds the after-sales case tells. */
export const purchaseStates: CodeTable = { ...storeOrderStatus, 0: '待支付' }

/** The same on the order's own page. */
export const purchaseDetailStates: CodeTable = { ...shopOrderStatus, 6: '已评价' }

/** A quick sale, for its buyer and for who has sold it. */
export const quickSaleStates: CodeTable = { 0: '待付款', 3: '待发货', 4: '待收货', 6: '已完成' }

/** The purchase that follows it, for the salesperson who asks his store for it. */
export const quickPurchaseStates: CodeTable = { ...quickSaleStates, 0: '待审核', 7: '已驳回' }

/** The same, as the store sees it. */
export const storePurchaseStates: CodeTable = { ...quickPurchaseStates, 0: '待支付' }

/** What waits for somebody's decision, was refused or given up must not look like progress, whatever the skin. */
const judged: Record<string, 'pending' | 'refused' | 'over' | undefined> = {
  待审核: 'pending',
  取消提货申请中: 'pending',
  已驳回: 'refused',
  取消提货失败: 'refused',
  拒绝退货退款: 'refused',
  已取消: 'over',
  已关闭: 'over',
  取消提货成功: 'over',
  已撤销取消提货: 'over',
  售后关闭: 'over',
  售后已关闭: 'over',
}
export const judgementOf = (state = '') => judged[state]

/** An order that the buyer fetches himself. */
export const pickupOrderStatus: CodeTable = {
  0: '待付款',
  4: '待自提',
  5: '已完成',
}

/** The text of an order's state; nothing for a code that the table lacks. */
export const orderStateText = (
  table: CodeTable,
  state: number | string,
  /** How the goods reach the buyer; 1: he fetches them. */
  wlStatus?: number | string,
) => (Number(wlStatus) === 1 && Number(state) === orderStates.toReceive ? '待自提' : table[state])
