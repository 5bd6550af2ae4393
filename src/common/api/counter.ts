import { mall, mall2, mallOnce, withLoading } from './endpoint'
import type { CreatedOrder } from './ordering'

/** 1 WeChat, 2 Alipay. */
export type CounterChannel = 1 | 2

/** An order at the shop's counter, taken away by the customer. */
export interface CounterOrderRequest {
  /** In yuan, with two decimals. */
  amount: string
  buyerMessage: string
  paymentChannel: CounterChannel
  sellGroupType: 16
  wlStatus: 1
  shopId: string
  /** Always 0: the customer may have no account. */
  userId: 0
  orderSource: 'KELVO_APP'
}

/** Charges the customer whose payment code was scanned. */
export interface ScanPayment {
  authCode: string
  customStr: string
  goodsName: '线下商品'
  out_trade_no: string
  payType: CounterChannel
  total_fee: string
}

/** Sales at the shop's counter. */
export const counterApi = {
  getShopInfo: mall2<{ name?: string; address?: string } | null, { shopId: string }>(
    '/api/common/shop/getShopInfo',
    { withAuth: false },
  ),
  createCounterOrder: mallOnce<CreatedOrder, CounterOrderRequest>(
    '/api/common/vrelorder/createYmOrder',
    withLoading,
  ),
  takeScanPayment: mall<null, ScanPayment>('/api/common/vrelorder/createMicroPayBusScan', withLoading),
}
