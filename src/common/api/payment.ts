import { osName } from '@/kit'
import type { Services } from '../services'
import { json, post } from './endpoint'

export interface PayType {
  channelCode: number | string
}

/** The channel that is not offered on iOS. */
const notOnIos = 40

const listAll = post<PayType[] | null, object>('/api/payType/list', json)

export const paymentApi = {
  /** The channels by which an order of `modeCode` can be paid. */
  listPayTypes: (services: Services) => async (body: object) => {
    const reply = await listAll(services)(body)
    if (osName() !== 'ios' || !Array.isArray(reply.data)) return reply
    return { ...reply, data: reply.data.filter((type) => type.channelCode !== notOnIos) }
  },
  createPayBill: post<unknown, { channelId: string; orderNo: string }>(
    '/api/common/store/createPayBill',
    json,
  ),
  queryShopPayChannel: post<unknown[], { paymentScenario: number; shopId: string; usageScenario: number }>(
    '/api/mobile/payment/query/shop-channel',
    json,
  ),
  /** Gives what the chosen channel needs to take the payment. */
  mobilePay: post<
    unknown,
    {
      channelId: string
      code: string
      orderNumber: string
      orderType: number
      paymentConfigId: string
      paymentConfigType: number | string
    }
  >('/api/mobile/payment/pay', json),
}
