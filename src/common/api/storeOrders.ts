import type { ListPage, Paging } from '../reply'
import { json, post } from './endpoint'
import type { Yuan } from './goods'

/** An order of what a franchise store sells for vouchers, or in a green or a quick sale. */
export interface StoreOrderEntry {
  id: string
  serialNumber: string
  shippingState: number
  /** 1: the buyer fetches the goods. */
  wlStatus: number
  /** 6 of a quick sale, 7 of a green sale; all others are for vouchers. */
  isPubGoods: number
  /** 2: somebody else sends its parcels. */
  isSharedGoods?: number
  productImageUrl: string
  productName: string
  productDetailGroupName: string
  price: Yuan
  quantity: number
  payTime: string
  consigneeName: string
  consigneePhone: string
  /** Paid with money, and with vouchers. */
  totalAmount: Yuan
  totalVor: Yuan
  /** Several are joined by "#". */
  shipNumber?: string | null
}

export const storeOrdersApi = {
  pageStoreIntegralOrder: post<
    ListPage<StoreOrderEntry>,
    Paging & { status: number | ''; wlStatus: '0' | '1' | ''; productName: string; serialNumber: string }
  >('/api/store/order/pageStoreIntegralOrder', json),
}
