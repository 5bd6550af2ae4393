import type { ListPage } from '../reply'
import type { Services } from '../services'
import { mall, mall2, mallOnce, quiet, withLoading } from './endpoint'
import type { CreatedOrder } from './ordering'
import type { ShopOrderEntry } from './shopOrders'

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

const listOrders = mall<ListPage<ShopOrderEntry> | null, object>('/api/omryuser/shopOrderList', quiet)
const latestPickUps = {
  total: 0,
  pages: 0,
  nextPage: 2,
  pageNum: 1,
  pageSize: 10,
  selectTime: '',
  wlStatus: 1,
  paymentType: '',
  orderType: 0,
  status: '',
  options: '',
}

/** Sales at the shop's counter. */
export const counterApi = {
  /** The shop's latest pick-up orders, which include the sales at its counter. Failures are not shown. */
  listPickUpOrders: (services: Services) => () => listOrders(services)(latestPickUps),
  getShopInfo: mall2<{ name?: string; address?: string } | null, { shopId: string }>(
    '/api/common/shop/getShopInfo',
    { withAuth: false },
  ),
  createCounterOrder: mallOnce<CreatedOrder, CounterOrderRequest>(
    '/api/common/vrelorder/createYmOrder',
    withLoading,
  ),
  takeScanPayment: mall<null, ScanPayment>('/api/common/vrelorder/createMicroPayBusScan'),
}
