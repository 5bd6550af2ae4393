import { hasPhone, hideLoading, osName, showLoading, toast, type WeChatOrder } from '@/kit'
import { bindApi } from '@/common/api/endpoint'
import type { Yuan } from '@/common/api/goods'
import { paymentApi } from '@/common/api/payment'
import { decimalMath } from '@/common/decimal'
import { answerOf, Told, type ApiEnvelope } from '@/common/reply'
import type { Services } from '@/common/services'
import { appConfig } from '@/common/settings'
import { channelOf, weChat, type Road } from './channels'

/** A row of the pay sheet. */
export interface PayChannel {
  /** The `PayChannelCode`. */
  code: number
  id: string
  name: string
  /** The most that one payment may come to, in yuan; 0 for no limit. */
  limit: number
  /** What it can be paid from. */
  balance?: string
  /** The same in yuan, where it is known: it pays for nothing dearer. */
  available?: Yuan
  /** Leads to a page of its own instead of being chosen. */
  page?: string
  paymentConfigId: string
  paymentConfigType: number | string
}

/** What a channel needs to take the payment: WeChat a signed record, all others a text. */
export type PayTicket = WeChatOrder | string

/** Where the channels come from, and how one is asked for its ticket. The mall has two generations of it. */
export type PayWay = (services: Services) => {
  list: () => Promise<PayChannel[]>
  ticket: (channel: PayChannel, ordernum: string) => Promise<PayTicket>
}

/** Gives the data of a reply; a refusal is told and fails. */
function accepted<Data>(reply: ApiEnvelope<Data> | undefined) {
  if (!reply) throw new Told()
  if (reply.success && reply.data) return reply.data
  void toast(reply.message)
  throw new Told(reply.message, reply)
}

const fundsCode = 104

interface Purchase {
  /** A franchise store buys: it has channels of its own. */
  isPurchase?: boolean
  /** The order is still to be placed. Only then can a franchise store pay for it from its funds. */
  isNew?: boolean
}

function isOffered({ code }: PayChannel, { isPurchase = false, isNew = false }: Purchase) {
  if (code === fundsCode) return isPurchase && isNew
  return (code !== weChat || appConfig.wxPayIsAppId) && isWithinReach(channelOf(code).road)
}

/** A browser reaches no payment app but by a link, and that only on a phone. */
function isWithinReach(road: Road | undefined) {
  if (hasPhone()) return true
  return road === 'link' ? osName() !== '' : road !== 'weChat' && road !== 'alipay' && road !== 'unionPay'
}

interface UnifiedPay extends Purchase {
  /** Whose channels are offered. */
  shopId?: string
  /** 1 a member's order, 2 a quick sale, 3 a salesperson's order. */
  orderType?: 1 | 2 | 3
  /** 2 in the shops of live rooms. */
  paymentScenario?: 1 | 2
}

const fundsPage = '/pages_shop/myShop/franchiseStoreTools/payGoods/purchasePayment'
const fundsPageCode = 130

/** The channels of a shop, and one request for the ticket of any of them. */
export const unifiedPay =
  ({ shopId, orderType = 1, paymentScenario = 1, isPurchase, isNew }: UnifiedPay = {}): PayWay =>
  (services) => {
    const api = bindApi(paymentApi, services)

    /** Only what a franchise store can pay from is worth showing. */
    async function funds() {
      if (!isPurchase || !isNew || !shopId) return undefined
      const reply = await answerOf(api.queryPurchaseBalance({ supplierId: shopId }))
      if (!reply) return undefined
      if (!reply.success || !reply.data) return void toast(reply.message)
      const { platformWalletBalance, supplierWalletBalance } = reply.data
      return {
        balance: `平台余额:${platformWalletBalance}；商户余额:${supplierWalletBalance}`,
        available: decimalMath.add(platformWalletBalance, supplierWalletBalance),
      }
    }

    return {
      async list() {
        const usageScenario = isPurchase ? 1 : 2
        const [reply, inFunds] = await Promise.all([
          api.queryShopPayChannel({ paymentScenario, shopId, usageScenario }),
          funds(),
        ])
        const rows = accepted(reply).map((row): PayChannel => {
          const { paymentChannelNo: code, paymentConfigId, paymentConfigType } = row
          return {
            code,
            id: row.paymentChannelId,
            name: row.paymentChannelName,
            limit: orderType === 1 ? row.maxPaymentAmount : 0,
            ...(code === fundsCode && inFunds),
            ...(code === fundsPageCode && orderType === 1 && { page: `${fundsPage}?shopId=${shopId ?? ''}` }),
            paymentConfigId,
            paymentConfigType,
          }
        })
        // The way to another page stands last.
        return rows
          .filter((row) => isOffered(row, { isPurchase, isNew }))
          .sort((a, b) => Number(Boolean(a.page)) - Number(Boolean(b.page)))
      },
      async ticket({ code, id, paymentConfigId, paymentConfigType }, ordernum) {
        if (code === weChat)
          return accepted(await api[orderType === 2 ? 'getWxPayKey2' : 'getWxPayKey']({ orderId: ordernum }))
        const config = { paymentConfigId, paymentConfigType }
        return accepted(
          await api.mobilePay({ channelId: id, code: '', orderNumber: ordernum, orderType, ...config }),
        )
      },
    }
  }

const aMoment = 1000
const patience = 10

interface PayBills extends Purchase {
  /** An order of goods scanned in a shop can be paid at once; others take a moment to be ready for Alipay. */
  isScanned?: boolean
}

/** The older list, and a bill for each payment. */
export const payBills =
  ({ isPurchase, isNew, isScanned = false }: PayBills = {}): PayWay =>
  (services) => {
    const api = bindApi(paymentApi, services)

    async function untilReady(mainOrderNum: string) {
      for (let asked = 0; asked < patience; asked++) {
        showLoading('订单生成中...')
        await new Promise((done) => setTimeout(done, aMoment))
        const reply = await api.pollOrderCreated({ mainOrderNum })
        hideLoading()
        if (reply?.success && Number(reply.code) === 200) return
      }
      const late = '订单生成中,请稍后再试'
      void toast(late)
      throw new Told(late)
    }

    async function bill(channel: PayChannel, ordernum: string) {
      const reply = await api.createPayBill({ channelId: channel.id, orderNo: ordernum })
      const { response } = accepted(reply)
      if (response) return response
      const nothing = '用户下单失败！请稍后再试'
      void toast(nothing)
      throw new Told(nothing)
    }

    return {
      async list() {
        const reply = await api.listPayTypes({ modeCode: isPurchase ? 1 : 2, payMode: 1 })
        return accepted(reply)
          .map((row): PayChannel => ({
            code: row.paymentChannel,
            id: row.payChannelId,
            name: row.channelName,
            limit: row.maxAmount,
            paymentConfigId: '',
            paymentConfigType: '',
          }))
          .filter((row) => isOffered(row, { isPurchase, isNew }))
      },
      async ticket(channel, ordernum) {
        const isAlipay = channelOf(channel.code).road === 'alipay'
        if (isAlipay && !isScanned) await untilReady(ordernum)
        if (channel.code === 2 || (isAlipay && isScanned))
          return accepted(await api.getAliPayKey({ order_id: ordernum })).payString
        const ticket = await bill(channel, ordernum)
        if (typeof ticket === 'string') return ticket
        if (ticket.payString) return ticket.payString
        const { appid, nonceStr, partnerid, prepayid = '', timeStamp, paySign } = ticket
        return {
          appid,
          partnerid,
          prepayid,
          package: 'Sign=WXPay',
          noncestr: nonceStr,
          timestamp: timeStamp,
          sign: paySign,
        }
      },
    }
  }
