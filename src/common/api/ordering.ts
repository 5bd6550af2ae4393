import { json, mall, mallOnce, post } from './endpoint'
import type { Yuan } from './goods'
import { openPaths } from './openPaths'

/** Part of all requests that place an order for goods. */
export interface PriceLimit {
  /** The total shown to the buyer. The order is refused if it costs more. @open */
  shownAmount?: Yuan
}

/** An order placed from the confirmation page. */
export interface MemberOrderRequest extends PriceLimit {
  /** JSON of `{ goodsId, quantity }[]`, where `goodsId` is the specification's id. */
  goodsList: string
  buyerMessage: string
  /** Amounts to pay with the two kinds of vouchers, in yuan. */
  vor: Yuan
  wexaVor: Yuan
  /** 1 when all goods come from a single-purchase offer. */
  oneType: 0 | 1
  /** A channel of the payment sheet, or 10 when vouchers and coupons cover the total. */
  paymentChannel: number
  /** 3 for a member, 5 for a franchise store. */
  remark: 3 | 5
  sellGroupType: 16 | 17
  shippingAddressId: string
  /** 1 pick-up, 0 parcel. */
  wlStatus: 0 | 1
  isPubGoods: number | string
  sourceShopId: string
  shopId: string
  orderSource: 'KELVO_APP'
  /** The person who picks the goods up. */
  addressName?: string
  addressPhone?: string
  userCouponsId?: number
}

/** An order for goods from an anchor's shelf. */
export interface LiveOrderRequest extends PriceLimit {
  addressId: string
  anchorId: string
  buyerMessage: string
  quantity: number
  repositoryId: string
  wlStatus: 0 | 1
  /** The live room where the goods are bought. The fields below are only sent from there. */
  roomNumber?: string
  productId?: string
  /** The price of the goods alone. */
  totalPrice?: Yuan
}

export interface FlashSaleOrderRequest extends PriceLimit {
  activityProductId: string
  count: number
  timeFrameId: string
  wlStatus: 0 | 1
  shippingAddressId: string
  buyerMessage: string
  paymentChannel: number
  userCouponsId?: number
}

export type CreatedOrder = { order_num: string } | null

export const orderingApi = {
  createMemberOrder: mallOnce<CreatedOrder, MemberOrderRequest>(openPaths.orders.createMemberOrder),
  createLiveOrder: mallOnce<CreatedOrder, LiveOrderRequest>(openPaths.orders.createLiveOrder),
  createFlashSaleOrder: mallOnce<CreatedOrder, FlashSaleOrderRequest>(
    '/api/omryOrder/flashScale/createOrder',
    json,
  ),

  /** The share of the price that a franchise store pays, such as 0.95. Empty without a discount. */
  queryPurchaseDiscount: post<{ discount: number | '' | null } | null>(
    '/api/vrelorder/query/purchase-discount',
    json,
  ),
  /** 1 when vouchers are accepted for voucher goods. */
  queryVoucherTypeFlag: mall<number | null>(openPaths.vouchers.queryVoucherTypeFlag),
}
