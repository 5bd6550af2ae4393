import type { OrderAddress } from './address'
import { mall2, mallOnce, withLoading, post } from './endpoint'
import type { Yuan } from './goods'
import { openPaths } from './openPaths'

/** An order as returned to the shop that sells it, and to pages about its review or refund. */
export interface OrderRecord extends OrderAddress {
  id: string
  orderStatus: number
  shippingState: number
  /** 1 for pick-up. */
  wlStatus: number
  /** 3 and 4 for flash sales. */
  type: number
  /** "线下订单" for orders at the shop's counter. */
  remark: string
  items: OrderRecordLine[]
  totalAmount: Yuan
  /** Amounts paid with the two kinds of vouchers. Orders of franchise stores only have `vor`. */
  wexaVor?: Yuan
  total_vor?: Yuan
  vor?: Yuan
  couponsAmount: Yuan
  shopId: string
  shopName: string
  shopPhone: string
  /** The pick-up address. */
  shopAddress: string
  orderNum: string
  serialNumber: string
  /** The number used for payment. */
  orderMainNumber: string
  createTime: string
  /** Empty until the goods are received. Servers use either name. */
  confirm_receipt_time?: string
  confirmReceiptTime?: string
  paymentChannel: number
  buyer_message?: string
  buyerMessage?: string
  /** Several numbers are joined by "#". */
  shipNumber: string
  /** The courier. */
  emsname: string
  emsId?: string
  /** Orders of franchise stores only: the goods, which may be missing from the order's lines. */
  productName?: string
  productImageUrl?: string
  isSharedGoods?: number
  shippingTime?: string | null
  /** Set when refunds go through after-sales cases. */
  version?: unknown
}

export interface OrderRecordLine {
  detailId: string
  productId: string
  /** The specification's id. */
  repositoryId: string
  productImageUrl?: string
  productName?: string
  /** The specification's name. Servers use either spelling. */
  productDetailGroupName?: string
  productdetailgroupname: string
  price: Yuan
  /** The flash-sale price. */
  vrel?: Yuan
  /** Orders of franchise stores only: 7 for green sales, any other value for voucher goods. */
  isPubGoods?: number
  quantity: number
  /** The line's own state, under either name. */
  orderStatus?: number
  shippingState?: number
}

export interface Evaluation {
  /** Stars, 1 to 5. */
  status: number
  content: string
  /** URLs, as an array or joined by commas. */
  image_url: string | string[] | null
}

type OfRecord = { id: string; isSharedGoods?: number }

export const orderRecordApi = {
  queryOrderDetail: mall2<OrderRecord | null, OfRecord>(openPaths.orders.queryOrderDetail),

  /** Requests a refund for an order without after-sales cases. `refundImageUrl` contains URLs joined by commas. */
  insertOrderRefound: mallOnce<
    { message?: string } | null,
    {
      orderId: string
      agreementRefund: Yuan
      phone: string
      reason: string
      reasonDetail: string
      refundImageUrl: string
    }
  >('/api/vrelorder/insertOrderRefound', withLoading),

  /** Reviews an order. `status` is the number of stars, `images` contains URLs joined by commas. */
  addEvaluation: mallOnce<
    null,
    { orderId: string; status: number; content: string; images: string; isSharedGoods?: number }
  >('/api/vrelorder/add', withLoading),
  queryCommentForProduct: post<Evaluation | null, { productId: string; orderId: string }>(
    '/api/vrelorder/queryCommentForProduct',
  ),
}
