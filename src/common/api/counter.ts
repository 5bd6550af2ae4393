import { mall, mall2, mallOnce, withLoading } from './endpoint'
import type { PlacedOrder } from './ordering'

/** 1 WeChat, 2 Alipay. */
export type CounterChannel = 1 | 2

/** Goods that a customer takes with him from the shop. */
export interface CounterOrderRequest {
  /** In yuan, with two decimals. */
  amount: string
  buyerMessage: string
  paymentChannel: CounterChannel
  sellGroupType: 16
  wlStatus: 1
  shopId: string
  /** The customer may have no account. */
  userId: 0
  orderSource: 'KELVO_APP'
}

/** Takes the money for an order from whose code has been scanned. */
export interface ScanPayment {
  authCode: string
  customStr: string
  goodsName: '线下商品'
  out_trade_no: string
  payType: CounterChannel
  total_fee: string
}

/** Selling at the shop's own counter. */
export const counterApi = {
  getShopInfo: mall2<{ name?: string; address?: string } | null, { shopId: string }>(
    '/api/common/shop/getShopInfo',
    { withAuth: false },
  ),
  createCounterOrder: mallOnce<PlacedOrder, CounterOrderRequest>(
    '/api/common/vrelorder/createYmOrder',
    withLoading,
  ),
  takeScanPayment: mall<null, ScanPayment>('/api/common/vrelorder/createMicroPayBusScan', withLoading),
}
