import { json, post } from './endpoint'

export const ordersApi = {
  listYmOrderNew: post<unknown, object>('/api/NewVrelOrder/listYmOrderNew', json),
  /** `orderId` is the order's id between square brackets. */
  orderUserDetails: post<unknown, { orderId: string; isSharedGoods: number }>(
    '/api/vrelorder/orderUserDetails',
  ),
  /** Confirms the receipt of an order's goods. */
  confirmInHold: post<unknown, { orderId: string }>('/api/common/Center/confirmInHold'),
  createFlashSaleOrder: post<
    { order_num: string } | null,
    {
      activityProductId: string
      count: number
      timeFrameId: string
      wlStatus: number | string
      shippingAddressId: string
      buyerMessage: string
      paymentChannel: number | string
      userCouponsId: string
    }
  >('/api/omryOrder/flashScale/createOrder', json),
  /** What happened to a parcel. */
  getLogisticsByShipNumber: post<unknown, { shipNumber: string }>(
    '/api/logistics/getLogisticsByShipNumber',
    json,
  ),
}
