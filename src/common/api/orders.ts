import type { PagingByNo } from '../reply'
import { json, mall, withLoading, post } from './endpoint'
import type { Yuan } from './goods'

/** A line in a list of orders. */
export interface MemberOrderLine {
  orderDetailId: string
  productImage: string
  productName: string
  groupName: string
  price: Yuan
  /** The price in a flash sale. */
  vrel?: Yuan
  quantity: number
  /** Its parts that vouchers of the two kinds have paid. */
  totalVor: Yuan
  wexaVor: Yuan
  /** "2026-05-20 16:16:27"; empty before the goods have come. */
  confirmReceiptTime: string
  /** 1 when it can be sent back within seven days. */
  productSupportRefund: number
  /** Of its after-sales case. */
  afterSaleNo?: string
  /** Its own state, once it goes another way than the rest of the order. */
  childOrderStatus?: number | null
}

export interface MemberOrderShop {
  shopId: string
  shopName: string
  orderId: string
  serialNumber: string
  /** Several are joined by "#". */
  shipNumber: string
  /** 1 once there is an after-sales case. */
  mainApplyAfterSale: number
  supportRefund: number
  /** 1: the buyer fetches the goods. */
  wlStatus: number
  remark: string
  orderStatus: number
  /** The state's text. */
  status: string
  ymOrderDetailList: MemberOrderLine[]
}

/** An entry in a member's list of orders: one that waits for payment with all its shops, a paid one of one shop. */
export interface MemberOrder {
  orderId: string
  /** By which the order is paid. */
  orderNumber: string
  serialNumber: string
  orderStatus: number
  wlStatus: number
  /** "线下订单" for one of a shop's counter. */
  remark: string
  isPubGoods: number
  paymentChannel: number
  totalAmount: Yuan
  totalVor: Yuan
  wexaVor: Yuan
  /** For the store where the goods are fetched. */
  payTime?: string
  consigneeName?: string
  consigneePhone?: string
  /** Set when refunds go through after-sales cases. */
  version: unknown
  ymOrderShopLists: MemberOrderShop[]
}

/** The same line on the order's own page. */
export interface MemberOrderDetailLine extends Pick<
  MemberOrderLine,
  'productName' | 'price' | 'vrel' | 'quantity' | 'productSupportRefund' | 'afterSaleNo'
> {
  detailId: string
  productId: string
  productImageUrl: string
  productDetailGroupName: string
  childOrderStatus: number
  childOrderNumber: string
  wlStatus: number
  supportRefund: number
  applyAfterSale: number
}

export interface MemberOrderDetailShop extends Pick<
  MemberOrderShop,
  'shopId' | 'shopName' | 'orderId' | 'serialNumber' | 'shipNumber' | 'mainApplyAfterSale' | 'supportRefund'
> {
  shopPhone: string
  /** Where goods are picked up. */
  shopAddress: string
  /** The courier. */
  emsName: string
  version: unknown
  isPubGoods: number
  totalAmount: Yuan
  totalVor: Yuan
  wexaVor: Yuan
  couponAmount: Yuan
  /** Why the shop has refused a refund. */
  refundDenyReason?: string | null
  orderDetailList: MemberOrderDetailLine[]
}

export interface MemberOrderDetail {
  shippingState: number
  wlStatus: number
  isPubGoods: number
  paymentChannel: number
  orderNumber: string
  consigneeName: string
  consigneePhone: string
  province: string
  city: string
  county: string
  detailed: string
  createTime: string
  payTime?: string
  confirmReceiptTime: string
  /** What the salesperson earns of it. */
  salesmanDirectSellCommission?: Yuan
  buyerMessage: string
  shopAddress: string
  shopLatitude: string
  shopLongitude: string
  orderList: MemberOrderDetailShop[]
}

/** Which goods go into the stock. */
export interface HeldGoods {
  count: number
  productDetailGroupName: string
  productId: string
  repositoryId: string
  shopId: string
}

export interface LogisticsTrace {
  /** The courier, his phone, and the parcel's number. */
  expName: string
  expPhone: string
  number: string
  /** The latest first. */
  list: { time: string; status: string }[] | null
}

export const ordersApi = {
  listYmOrderNew: post<
    {
      list: MemberOrder[]
      hasNextPage: boolean
      /** Both are sent back with the next page's request. */
      lastOrderId: string
      comparator: string
    },
    PagingByNo & {
      status: number | string | null
      refund: 0 | 1
      isPubGoods: number | string
      goodsName: string
      lastOrderId: string
      comparator?: string
      /** A store asks for the quick sales (`isPubGoods` 6) whose buyers come to it. */
      shopId?: string
    }
  >('/api/NewVrelOrder/listYmOrderNew', json),
  /** `orderId` holds the ids of the shops' parts, or the number of the order, between square brackets. */
  orderUserDetails: post<MemberOrderDetail | null, { orderId: string; isSharedGoods: number }>(
    '/api/vrelorder/orderUserDetails',
  ),
  /** Gives up what is not paid; `orderId` as above. */
  cancelMemberOrders: mall<null, { orderId: string }>('/api/vrelorder/cancelOrder', withLoading),
  /** The goods of a shop's part have come. */
  confirmMemberReceipt: mall<null, { orderId: string }>('/api/vrelorder/confirmGetProduct', withLoading),
  /** The goods that a franchise store has bought have come, and go into its stock. */
  confirmInHold: post<null, { orderId: string } & Partial<HeldGoods>>('/api/common/Center/confirmInHold'),
  /** What happened to a parcel. Nothing for a number that no courier knows. */
  getLogisticsByShipNumber: post<LogisticsTrace | null, { shipNumber: string }>(
    '/api/logistics/getLogisticsByShipNumber',
    json,
  ),
}
