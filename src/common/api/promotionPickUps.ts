import type { ListPage, Paging } from '../reply'
import { market, marketOnce, withoutUserId } from './endpoint'
import type { Yuan } from './goods'

/** What the market keeps of some goods for the user. It sends them home by the box. */
export interface PickupGoodsItem {
  productId: string
  productName: string
  image_url: string
  /** Who sells them. */
  shopName: string
  price: Yuan
  /** Together they can be fetched; only the second can be released. */
  possessNumber?: number
  cansellNumber?: number
  /** Units in a box. */
  boxNum: number
  /** A unit's name, in one of two fields. */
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
  /** By which its receipt is confirmed. */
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
  /** By which it is cancelled. */
  id: string
  /** By which its address is changed. */
  good_log_id: string
  /** By which its receipt is confirmed. */
  deliveryId: string
  serial_number: string
  create_time: string
  delivery_time?: string
  confirm_time?: string
  logistics_status: number
  check_state?: number
  /** 2: units that an enterprise has given. */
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

  /** The last time that the user wanted to keep the units after all. */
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

interface PickupCancellation {
  goodLogId: string
  id: string
  pickNum: number
  productId: string
  reason: string
  reasonId: string
  takeGoodsType: 0
}

export const promotionPickUpsApi = {
  listPickable: market<PickupGoodsItem[]>('/api/product/queryProductByUserId'),
  takeGoods: marketOnce<{ serialNumber: string; createTime: string }, NewPickup>(
    '/api/common/wexaaddress/takeGoodsNew',
  ),
  /** All for `types` null. */
  listPickUps: market<ListPage<PickupRecord>, Paging & { types: number | null }>(
    '/api/order/queryDeliveryList',
  ),
  /** A list of one. */
  queryPickUp: market<PickupDetail[], { serialNumber: string }>(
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
  /** The units shall be sent after all. */
  recallCancellation: market<null, { goodLogId: string; id: string }>('/api/wexaaddress/recallApply', {
    ...withoutUserId,
    write: true,
  }),
}
