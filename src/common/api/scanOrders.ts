import type { ScanOrderQr } from '../orders/scanOrder'
import type { Services } from '../services'
import { scanOrderPost } from './endpoint'
import type { Yuan } from './goods'
import type { PriceLimit } from './ordering'

/** Goods listed in a shop's QR code. */
export interface ScannedGoods {
  repositoryId: string
  productImage: string
  productName: string
  /** The specification's name. */
  productDetailGroupName: string
  price: Yuan
  /** Used for goods that the code does not contain. */
  quantity?: number
}

export interface ScanOrderRequest extends PriceLimit {
  /** Empty for pick-up. */
  addressId: string
  selfPickup: 0 | 1
  paymentChannel: number
  orderItems: { quantity: number; repositoryId: string }[]
}

export const scanOrdersApi = {
  queryScannedGoods: scanOrderPost<
    { shopId: string; shopName: string; productInfos?: ScannedGoods[] } | null,
    { shopId: ScanOrderQr['shopId']; repositoryIds: (number | string)[] }
  >('/api/query/product-info'),
  /** For `useOrderOnce`. Retrying with the same key returns the same order. */
  createScanOrder:
    ({ httplive }: Services) =>
    async (order: ScanOrderRequest, idempotencyKey: string) => {
      const reply = await httplive.scanOrderPost<{ orderNumber: string } | null>(
        '/api/scan-order/create',
        order,
        { write: true, idempotencyKey },
      )
      if (!reply.success) return reply
      return { ...reply, data: reply.data && { order_num: reply.data.orderNumber } }
    },
}
