import type { ListPage, Paging } from '../reply'
import { market, marketOnce, withoutUserId } from './endpoint'
import type { Yuan } from './goods'

/** Units the user bought at one time or received as a gift, stored by the market. */
export interface StoredGoods {
  id: string
  /** 5 for a gift. */
  types: number
  image_url: string
  product_name: string
  unit_price: Yuan
  delisting_number: number
  /** Working days until the units are ready. */
  cycle_config?: number
  serial_number?: string
  create_time: string
  /** Days in storage. */
  storageDays?: string
}

export interface StoredGoodsDetail {
  detail?: {
    types: number
    image_url: string
    name: string
    price: Yuan
    bs_amount: number
    c_time: string
    serial_number?: string
  }
  /** The orders that earned the gift. */
  orderList?: { serial_number: string; bs_amount?: number }[]
}

/** The user's units of one product, and how many can be released for sale. */
export interface ReleasableGoods {
  product_id: string
  product_name: string
  image_url: string
  price: Yuan
  packing?: string
  place?: string
  /** Stored units that cannot be released. */
  possess_number?: number
  cansell_number?: number
}

export interface NewRelease {
  productId: string
  productName: string
  delistingNumber: number
  unitPirce: Yuan
}

export interface Release {
  serial_number: string
  imageUrl: string
  product_name: string
  total_entrust_amount: number
}

export interface MarketSale {
  createTime: string
  imageUrl: string
  productName: string
  delistingNumber: number
  unitPrice: Yuan
  /** The number of the release. */
  orderId: string
}

export const promotionStockApi = {
  listStored: market<ListPage<StoredGoods>, Paging>('/api/order/actingStorage'),
  queryStored: market<StoredGoodsDetail, { id: string }>('/api/order/actingStorageDetail', withoutUserId),
  listReleasable: market<ReleasableGoods[]>('/api/order/availableForSale'),
  release: marketOnce<null, NewRelease>('/api/order/listingSellInto', {
    userFields: ({ id }) => ({ listingUserId: id }),
  }),
  /** Units currently offered for sale. */
  listReleases: market<ListPage<Release>, Paging & { tradeStatus: 0 }>(
    '/api/trade/selectRevokeTradeDetailLw',
  ),
  revoke: market<null, { tradeStatus: 2; serialNumber: string }>('/api/trade/selectOperationTrade', {
    write: true,
  }),
  listSales: market<{ resultList?: MarketSale[] }, { productId: ''; delistingStatus: 2 }>(
    '/api/order/selectRecently',
  ),
}
