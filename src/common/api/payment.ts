import { osName, type WeChatOrder } from '@/kit'
import type { Services } from '../services'
import { json, mall, withLoading, post } from './endpoint'
import type { Yuan } from './goods'

/** A channel by which a shop takes money. */
export interface ShopPayChannel {
  paymentChannelNo: number
  paymentChannelId: string
  paymentChannelName: string
  /** The most that it takes at once, in yuan; 0 for no limit. */
  maxPaymentAmount: number
  paymentConfigId: string
  paymentConfigType: number
}

/** The same from the older list. */
export interface PayTypeEntry {
  paymentChannel: number
  payChannelId: string
  channelName: string
  maxAmount: number
  channelCode: number | string
}

/** The channel that is not offered on iOS. */
const notOnIos = 40

const listAll = post<PayTypeEntry[] | null, { modeCode: 1 | 2; payMode: 1 }>('/api/payType/list', json)

type OfOrder = { orderId: string }

export const paymentApi = {
  /** The channels by which an order of `modeCode` can be paid: 1 of a franchise store, 2 of a member. */
  listPayTypes: (services: Services) => async (body: { modeCode: 1 | 2; payMode: 1 }) => {
    const reply = await listAll(services)(body)
    if (osName() !== 'ios' || !reply.success || !reply.data) return reply
    return { ...reply, data: reply.data.filter((type) => type.channelCode !== notOnIos) }
  },
  /** `usageScenario`: 1 a franchise store buys, 2 anybody else. */
  queryShopPayChannel: post<
    ShopPayChannel[] | null,
    { paymentScenario: 1 | 2; shopId?: string; usageScenario: 1 | 2 }
  >('/api/mobile/payment/query/shop-channel', json),
  /** What a franchise store can pay its supplier with. */
  queryPurchaseBalance: post<
    { platformWalletBalance: Yuan; supplierWalletBalance: Yuan } | null,
    { supplierId: string }
  >('/api/mobile/franchisee/wallet/balance/purchase', json),

  /** Gives what the chosen channel needs to take the payment, as a text. */
  mobilePay: post<
    string | null,
    {
      channelId: string
      code: ''
      orderNumber: string
      /** 1 of a member, 2 a quick sale, 3 of a salesperson. */
      orderType: 1 | 2 | 3
      paymentConfigId: string
      paymentConfigType: number | ''
    }
  >('/api/mobile/payment/pay', json),
  /** The same for the channels of the older list. */
  createPayBill: post<
    {
      /** A cashier's address, or what a payment service on the phone needs. */
      response?: string | { payString?: string; prepayid?: string; [field: string]: unknown }
    } | null,
    { channelId: string; orderNo: string }
  >('/api/common/store/createPayBill', json),
  getWxPayKey: mall<WeChatOrder | null, OfOrder>('/api/wxpayment/appPay', withLoading),
  /** The same for quick sales. */
  getWxPayKey2: mall<WeChatOrder | null, OfOrder>('/api/wxpayment/quickSaleAppPay', withLoading),
  getAliPayKey: mall<{ payString: string } | null, { order_id: string }>(
    '/api/alipayment/appPay',
    withLoading,
  ),

  /** Code 200 once a created order can be paid. */
  pollOrderCreated: mall<null, { mainOrderNum: string }>('/api/vrelorder/isOrderCreated'),
  /** 1 once the money has come in. */
  queryUnionPayOrderState: mall<0 | 1, OfOrder>('/api/common/unionPay/orderState'),
  /** The bank's page on which an order is paid, as HTML. */
  openUnionPay: mall<string | null, OfOrder>('/api/common/unionPay'),
  /** Orders a daily payment, and gives the bank's page for it. */
  dailyPayCreateOrder: mall<{ signa: string } | null, object>('/api/recharge/dailyPayCreateOrder'),
}
