import type { PagingByNo } from '../reply'
import { json, mall, mallOnce, withLoading, post } from './endpoint'
import type { Yuan } from './goods'

/** 0: the goods go back and the money too. 1: only the money. */
export type AfterSaleType = 0 | 1

export interface AfterSaleProduct {
  orderDetailId?: string
  productImageUrl: string
  productName: string
  productDetailGroupName: string
  price: Yuan
  quantity: number
}

/** A case in the list. */
export interface AfterSaleSummary {
  id: string
  afterSaleNo: string
  afterSaleType: AfterSaleType
  orderNo: string
  orderProducts: AfterSaleProduct[]
  totalAmount: Yuan
  wexaVor: Yuan
  totalVor: Yuan
}

/** A case on its own page. Times are "2026-05-20 16:16:27". */
export interface AfterSaleRecord {
  status: number
  afterSaleType: AfterSaleType
  applyTime: string
  refundTime: string | null
  actualRefundAmount: Yuan
  afterSaleReasons: string
  /** What the shop or the mall said. */
  statusReason: string | null
  credentials: string[] | null
  afterSaleDetails: string
  /** Where goods go back to. */
  shopName: string
  shopPhone: string
  deliveryAddr: string
  /** Of the parcel by which they go back. */
  deliveryNo: string | null
  totalAmount: Yuan
  /** When the shop has answered: a case with goods that go back, and one without. */
  refundGoodsExamineTime: string | null
  refundExamineTime: string | null
  orderProducts: AfterSaleProduct[]
}

export const afterSalesApi = {
  listAfterSales: post<AfterSaleSummary[] | null, PagingByNo>('/api/afterSale/list', json),
  /** `orderNo`: the serial number of a shop's whole order, or the number of one line of it. */
  applyAfterSale: mallOnce<
    null,
    {
      afterSaleType: AfterSaleType
      afterSaleCredentials: string[]
      details: string
      orderNo: string
      reason: string
      /** 1 for the whole order. */
      refundType: 0 | 1
    }
  >('/api/afterSale/apply', { ...json, ...withLoading }),
  selectAfterSaleDetails: mall<AfterSaleRecord | null, { afterSaleNo: string }>(
    '/api/afterSale/selectDetails',
    json,
  ),
  updateAfterSaleStatus: mall<
    null,
    { afterSaleNo: string; status: number; deliveryName: string; deliveryNo: string }
  >('/api/afterSale/updateStatus', { ...json, ...withLoading }),
}
