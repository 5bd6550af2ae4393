import { json, mall, mallOnce, post } from './endpoint'
import type { Yuan } from './goods'

/** An order as the page that confirms it asks for it. */
export interface MemberOrderRequest {
  /** JSON text of `{ goodsId, quantity }[]`: the specifications and how many pieces. */
  goodsList: string
  buyerMessage: string
  /** To be paid with vouchers of the two kinds, in yuan. */
  vor: Yuan
  wexaVor: Yuan
  /** 1 when all goods were bought through a "one" offer. */
  oneType: 0 | 1
  /** A code of the pay sheet, or 10 when vouchers and coupons pay for everything. */
  paymentChannel: number
  /** 3 of a member, 5 of a franchise store. */
  remark: 3 | 5
  sellGroupType: 16 | 17
  shippingAddressId: string
  /** 1 to be picked up at the shop, 0 by parcel. */
  wlStatus: 0 | 1
  isPubGoods: number | string
  sourceShopId: string
  shopId: string
  orderSource: 'KELVO_APP'
  /** Who picks the goods up. */
  addressName?: string
  addressPhone?: string
  userCouponsId?: string
  /** What the buyer has seen is to be paid: the order is refused if it costs more. */
  shownAmount?: Yuan
}

/** Goods from an anchor's shelf. */
export interface LiveOrderRequest {
  addressId: string
  anchorId: string
  buyerMessage: string
  quantity: number
  repositoryId: string
  wlStatus: 0 | 1
  productId: string
  /** Of the pieces, without anything else. */
  totalPrice: Yuan
  /** The live room where they are bought. */
  roomNumber?: string
  /** What the buyer has seen is to be paid: the order is refused if it costs more. */
  shownAmount?: Yuan
}

export interface FlashSaleOrderRequest {
  activityProductId: string
  count: number
  timeFrameId: string
  wlStatus: 0 | 1
  shippingAddressId: string
  buyerMessage: string
  paymentChannel: number
  userCouponsId?: string
  /** What the buyer has seen is to be paid: the order is refused if it costs more. */
  shownAmount?: Yuan
}

export type PlacedOrder = { order_num: string } | null

export const orderingApi = {
  createMemberOrder: mallOnce<PlacedOrder, MemberOrderRequest>('/api/vrelorder/createOrder'),
  createLiveOrder: mallOnce<PlacedOrder, LiveOrderRequest>('/api/vrelorder/createLiveOrder'),
  createFlashSaleOrder: mallOnce<PlacedOrder, FlashSaleOrderRequest>(
    '/api/omryOrder/flashScale/createOrder',
    json,
  ),

  /** The part of the price that a franchise store pays: 0.95. Nothing without a discount. */
  queryPurchaseDiscount: post<{ discount: number | '' | null } | null>(
    '/api/vrelorder/query/purchase-discount',
    json,
  ),
  /** 1 while voucher goods can be paid with vouchers. */
  queryVoucherTypeFlag: mall<number | null>('/api/common/voucher/type-flag'),
}
