import type { Paging } from '../reply'
import { mall, mall2, withLoading } from './endpoint'
import type { Yuan } from './goods'

/** Goods in a list of a shop's orders. */
export interface ShopOrderLine {
  id?: string
  productId?: string
  orderDetailId?: string
  goodImageUrl?: string
  productImageUrl?: string
  productName: string
  groupName?: string
  productDetailGroupName?: string
  /** 3: of a flash sale. */
  productType?: number
  cost_price?: Yuan | null
  price?: Yuan | null
  vrel?: Yuan | null
  quantity: number
  totalAmount?: Yuan
  orderConfirmReceiptTime?: string
  /** Its own state, once it goes another way than the rest of the order. */
  childOrderStatus?: number | null
}

/** An order's amounts and goods, which stand in the record itself or in its first part. */
interface OrderedGoods {
  totalVor?: Yuan
  totalAmount?: Yuan
  orderCreateTime?: string | null
  orderDetailList?: ShopOrderLine[] | null
}

/** An order in the list of the shop that sells the goods. */
export interface ShopOrderEntry extends OrderedGoods {
  id: string
  serialNumber?: string
  shippingState: number
  /** 1: the buyer fetches the goods. */
  wlStatus: number
  /** Set when refunds go through after-sales cases. */
  version?: unknown
  /** How many pieces. */
  quantity: number
  /** Several are joined by "#". */
  shipNumber?: string | null
  consigneeName?: string | null
  consigneePhone?: string | null
  isPubGoods: number
  /** "线下订单" for one of the shop's counter. */
  remark?: string | null
  payTime?: string | null
  orderConfirmReceiptTime?: string | null
  /** When the refund was asked for, and when it was paid. */
  orderRefundTime?: string | null
  financeCheckTime?: string | null
  /** Set once money has gone back; its amount is that of the goods. */
  actualRecund?: Yuan | null
  orderList?: OrderedGoods[] | null
}

/** What a buyer has said of the refund that he wants. */
export interface RefundRequest {
  consigneeName: string
  phone: string
  /** Where the goods were to go. */
  detailed: string
  consigneePhone: string
  reason: string
  reasonDetail: string
  /** Addresses joined by ",". */
  refundImageUrl?: string | null
  productImageUrl: string
  productName: string
  productDetailGroupName: string
  quantity: number
  productPrice: Yuan
  /** In money, and in vouchers. */
  agreementRefund: Yuan
  totalVor: Yuan
  serialNumber: string
  createTime: string
  paymentChannel: number
}

/** The courier, and the numbers of his parcels joined by "#". */
export interface Shipment {
  emsId: string
  emsNum: string
}

/** What a shop does with the orders of its buyers. */
export const shopOrdersApi = {
  shopOrderList: mall<
    { list: ShopOrderEntry[] | null; isLastPage: boolean } | null,
    Paging &
      Record<'total' | 'pages' | 'nextPage', number> &
      Record<'selectTime' | 'wlStatus' | 'paymentType' | 'orderType' | 'status' | 'options', number | string>
  >('/api/omryuser/shopOrderList'),

  listLogisticsCompanies: mall2<{ id: string; name: string }[] | null>('/api/common/logistics/company/list'),
  /** With which courier an order has been sent. */
  queryShipNumber: mall2<{ id: string; emsName: string; shipNumber: string } | null, { orderId: string }>(
    '/api/order/queryShipNumber',
  ),
  deliverOrder: mall<null, Shipment & { orderId: string }>('/api/order/deliver', withLoading),
  updateOrderLogistics: mall<null, Shipment & { orderDetailId: string }>(
    '/api/order/updateLogistics',
    withLoading,
  ),

  queryOmryOrderRefund: mall2<RefundRequest | null, { orderId: string }>('/api/shop/queryOmryOrderRefund'),
  /** Pays the money back (1), or refuses to (2) and says why. */
  auditOrderRefund: mall<null, { id: string; result: 1 | 2; quantity: number; reason?: string }>(
    '/api/shop/auditOrderRefund',
    withLoading,
  ),

  /** Who has shown the pick-up code has got the goods. */
  updateScanCode: mall<null, { orderId: string }>('/api/common/updateScanCode', withLoading),
}
