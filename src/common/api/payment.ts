import { osName, type WeChatOrder } from '@/kit'
import type { Services } from '../services'
import { json, mall, quiet, withLoading, post } from './endpoint'
import type { Yuan } from './goods'
import { openPaths } from './openPaths'

/** A payment channel of a shop. */
export interface ShopPayChannel {
  paymentChannelNo: number
  paymentChannelId: string
  paymentChannelName: string
  /** Maximum per payment, in yuan. 0 means no limit. */
  maxPaymentAmount: number
  paymentConfigId: string
  paymentConfigType: number
}

/** A payment channel from the older list. */
export interface PayTypeEntry {
  paymentChannel: number
  payChannelId: string
  channelName: string
  maxAmount: number
  channelCode: number | string
}

/** The channel code that is not offered on iOS. */
const notOnIos = 40

/** `modeCode`: 1 franchise store, 2 member. */
export interface PayTypeQuery {
  modeCode: 1 | 2
  payMode: 1
}

const listAll = post<PayTypeEntry[] | null, PayTypeQuery>('/api/payType/list', json)

export interface ShopChannelQuery {
  paymentScenario: 1 | 2
  shopId?: string
  /** 1 purchase by a franchise store, 2 all others. */
  usageScenario: 1 | 2
}

export interface UnifiedPayRequest {
  channelId: string
  code: ''
  orderNumber: string
  /** 1 member order, 2 quick sale, 3 salesperson's purchase. */
  orderType: 1 | 2 | 3
  paymentConfigId: string
  paymentConfigType: number | ''
}

type OfOrder = { orderId: string }

export const paymentApi = {
  /** Payment channels for an order. */
  listPayTypes: (services: Services) => async (body: PayTypeQuery) => {
    const reply = await listAll(services)(body)
    if (osName() !== 'ios' || !reply.success || !reply.data) return reply
    return { ...reply, data: reply.data.filter((type) => type.channelCode !== notOnIos) }
  },
  queryShopPayChannel: post<ShopPayChannel[] | null, ShopChannelQuery>(
    '/api/mobile/payment/query/shop-channel',
    json,
  ),
  /** The balances with which a franchise store can pay its supplier. */
  queryPurchaseBalance: post<
    { platformWalletBalance: Yuan; supplierWalletBalance: Yuan } | null,
    { supplierId: string }
  >('/api/mobile/franchisee/wallet/balance/purchase', json),

  /** Returns the channel's payment parameters as text. */
  mobilePay: post<string | null, UnifiedPayRequest>('/api/mobile/payment/pay', json),
  /** Like `mobilePay`, for channels of the older list. */
  createPayBill: post<
    {
      /** The URL of a payment page, or parameters for the phone's payment service. */
      response?: string | { payString?: string; prepayid?: string; [field: string]: unknown }
    } | null,
    { channelId: string; orderNo: string }
  >('/api/common/store/createPayBill', json),
  getWxPayKey: mall<WeChatOrder | null, OfOrder>(openPaths.payment.getWxPayKey, withLoading),
  /** Like `getWxPayKey`, for quick sales. */
  getWxPayKey2: mall<WeChatOrder | null, OfOrder>(openPaths.payment.getWxPayKey2, withLoading),
  getAliPayKey: mall<{ payString: string } | null, { order_id: string }>(
    openPaths.payment.getAliPayKey,
    withLoading,
  ),

  /** Code 200 once the created order can be paid. */
  pollOrderCreated: mall<null, { mainOrderNum: string }>(openPaths.orders.pollOrderCreated),
  /** Only for orders placed in live rooms: 1 once the payment has been received. */
  queryUnionPayOrderState: mall<0 | 1, OfOrder>(openPaths.payment.queryUnionPayOrderState, quiet),
  /** Returns the bank's payment page as HTML. */
  openUnionPay: mall<string | null, OfOrder>('/api/common/unionPay'),
  /** Creates a daily payment and returns the bank's page for it. */
  dailyPayCreateOrder: mall<{ signa: string } | null, object>('/api/recharge/dailyPayCreateOrder'),
}
