import type { OrderAddress } from './address'
import { mall2, mallOnce, withLoading, post } from './endpoint'
import type { Yuan } from './goods'

/** A shop's order as the shop has it. The pages that judge or refund it read it too. */
export interface OrderRecord extends OrderAddress {
  id: string
  orderStatus: number
  shippingState: number
  /** 1: the buyer fetches the goods. */
  wlStatus: number
  /** 3 and 4: of a flash sale. */
  type: number
  /** "线下订单" for one of the shop's counter. */
  remark: string
  items: OrderRecordLine[]
  totalAmount: Yuan
  /** Paid with vouchers of the two kinds; of a franchise store's order only `vor` is known. */
  wexaVor?: Yuan
  total_vor?: Yuan
  vor?: Yuan
  couponsAmount: Yuan
  shopId: string
  shopName: string
  shopPhone: string
  /** Where goods are picked up. */
  shopAddress: string
  orderNum: string
  serialNumber: string
  /** By which it is paid. */
  orderMainNumber: string
  createTime: string
  /** Empty before the goods have come; written in two ways. */
  confirm_receipt_time?: string
  confirmReceiptTime?: string
  paymentChannel: number
  buyer_message?: string
  buyerMessage?: string
  /** Several are joined by "#". */
  shipNumber: string
  /** The courier. */
  emsname: string
  emsId?: string
  /** Of a franchise store's order: its goods, whose lines need not name them. */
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
  /** Of the piece in the shop's stock. */
  repositoryId: string
  productImageUrl?: string
  productName?: string
  /** The specification; servers write its name in two ways. */
  productDetailGroupName?: string
  productdetailgroupname: string
  price: Yuan
  /** The price in a flash sale. */
  vrel?: Yuan
  /** In a franchise store's order: 7 for a green sale, anything else for vouchers. */
  isPubGoods?: number
  quantity: number
  orderStatus: number
  shippingState: number
}

export interface Evaluation {
  /** Stars, from 1 to 5. */
  status: number
  content: string
  /** Addresses, as a list or joined by ",". */
  image_url: string | string[] | null
}

type OfRecord = { id: string; isSharedGoods?: number }

export const orderRecordApi = {
  queryOrderDetail: mall2<OrderRecord | null, OfRecord>('/api/vrelorder/queryOrderDetail'),

  /** Asks for the money of an order without after-sales cases; `refundImageUrl` joins addresses by ",". */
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

  /** Judges an order by stars (`status`); `images` joins addresses by ",". */
  addEvaluation: mallOnce<
    null,
    { orderId: string; status: number; content: string; images: string; isSharedGoods?: number }
  >('/api/vrelorder/add', withLoading),
  queryCommentForProduct: post<Evaluation | null, { productId: string; orderId: string }>(
    '/api/vrelorder/queryCommentForProduct',
  ),
}
