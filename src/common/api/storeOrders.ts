import type { ListPage, Paging } from '../reply'
import { json, post } from './endpoint'
import type { Yuan } from './goods'

/** A franchise store's order for voucher goods, or from a green or quick sale. */
export interface StoreOrderEntry {
  id: string
  serialNumber: string
  shippingState: number
  /** 1 for pick-up. */
  wlStatus: number
  /** 6 quick sale, 7 green sale, any other value voucher goods. */
  isPubGoods: number
  /** 2 when another party ships the goods. */
  isSharedGoods?: number
  productImageUrl: string
  productName: string
  productDetailGroupName: string
  price: Yuan
  quantity: number
  payTime: string
  consigneeName: string
  consigneePhone: string
  /** Amounts paid with money and with vouchers. */
  totalAmount: Yuan
  totalVor: Yuan
  /** Several numbers are joined by "#". */
  shipNumber?: string | null
}

export const storeOrdersApi = {
  pageStoreIntegralOrder: post<
    ListPage<StoreOrderEntry>,
    Paging & { status: number | ''; wlStatus: '0' | '1' | ''; productName: string; serialNumber: string }
  >('/api/store/order/pageStoreIntegralOrder', json),
}
