import type { ListPage, Paging } from '../reply'
import { market, marketOnce, withoutUserId } from './endpoint'
import type { Yuan } from './goods'

/** Goods stored for the user. They are delivered in whole boxes. */
export interface PickupGoodsItem {
  productId: string
  productName: string
  image_url: string
  /** The seller. */
  shopName: string
  price: Yuan
  /** Both can be picked up. Only `cansellNumber` can be released for sale. */
  possessNumber?: number
  cansellNumber?: number
  /** Units per box. */
  boxNum?: number
  /** The unit's name. Servers use either field. */
  spec_text?: string
  specText?: string
}

export interface NewPickup {
  pickNum: number
  productId: string
  takeGoodsType: 0
  userName: string
  phone: string
  province: string
  city: string
  county: string
  detailAdd: string
  userAddressId: string
}

export interface PickupRecord {
  serialNumber: string
  /** The id used to confirm receipt. */
  addId: string
  shop_name: string
  productName: string
  imageUrl: string
  delistingNumber: number
  take_create_time: string
  /** One of `pickUpStates`. */
  logisticsStatus: number
  check_state?: number
}

export interface PickupDetail {
  /** The id used to cancel the pick-up. */
  id: string
  /** The id used to change the address. */
  good_log_id: string
  /** The id used to confirm receipt. */
  deliveryId: string
  serial_number: string
  create_time: string
  delivery_time?: string
  confirm_time?: string
  logistics_status: number
  check_state?: number
  /** 2 for units given by an enterprise. */
  order_status?: number
  shop_name: string
  product_id: string
  product_name: string
  image_url: string
  delisting_number: number
  unit_price: Yuan
  total_amount: Yuan
  /** The courier. */
  logistics_type?: string
  logistics_num?: string
  user_address_id?: string
  user_name?: string
  phone?: string
  province?: string
  city?: string
  county?: string
  detail_add?: string

  /** The latest request to cancel the pick-up and keep the units. */
  createTime?: string
  deliveryNum?: string
  reason?: string
  checkState?: number
  check_time?: string
  refuse_reason?: string
}

export interface PickupCancelReason {
  id: string
  name: string
}

export interface PickupCancellation {
  goodLogId: string
  id: string
  pickNum: number
  productId: string
  reason: string
  reasonId: string
  takeGoodsType: 0
}

export const promotionPickUpsApi = {
  listPickable: market<PickupGoodsItem[] | null>('/api/product/queryProductByUserId'),
  takeGoods: marketOnce<{ serialNumber: string; createTime: string }, NewPickup>(
    '/api/common/wexaaddress/takeGoodsNew',
  ),
  /** `types` null returns all. */
  listPickUps: market<ListPage<PickupRecord>, Paging & { types: number | null }>(
    '/api/order/queryDeliveryList',
  ),
  /** Returns an array with one record. */
  queryPickUp: market<PickupDetail[] | null, { serialNumber: string }>(
    '/api/wexaaddress/viewDeliveryDetail',
    withoutUserId,
  ),
  changeAddress: market<null, { addressId: string; orderId: string }>('/api/common/pickGood/addressUpdate', {
    ...withoutUserId,
    write: true,
  }),
  listCancelReasons: market<PickupCancelReason[]>(
    '/api/common/sysConfig/appRefundOrderReason',
    withoutUserId,
  ),
  cancel: market<null, PickupCancellation>('/api/wexaaddress/cancelGoods', { write: true }),
  /** Withdraws a cancellation, so that the units are sent after all. */
  recallCancellation: market<null, { goodLogId: string; id: string }>('/api/wexaaddress/recallApply', {
    ...withoutUserId,
    write: true,
  }),
}
