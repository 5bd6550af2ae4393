import { json, post } from './endpoint'

/** A merchant's own shop. */
export const shopApi = {
  /** Puts goods on the shelf (`soldOut` 1) or takes them off (0). */
  goodShelf: post<
    null,
    { goodsType: string; productId: string; soldOut: 0 | 1; productType?: number | string }
  >('/api/goods/goodShelf', json),
  /** Opens (1) or stops (0) the sale of one specification. */
  salesSetup: post<null, { canBuy: 0 | 1; repositoryId: string }>('/api/goods/salesSetup', json),
  /** `deliveryType` lists the ways' ids: "2,1". */
  editDeliveryType: post<null, { deliveryType: string; productId: string }>('/api/editDeliveryType'),
  appIncomeList: post<unknown, object>('/api/appAchievement/appIncomeList', json),
}
