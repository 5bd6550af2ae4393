import { hasPayments, hasPhone, hasWeChat, hideLoading, osName, showLoading, toast } from '@/kit'
import { bindApi } from '@/common/api/endpoint'
import type { Yuan } from '@/common/api/goods'
import { paymentApi } from '@/common/api/payment'
import { decimalMath } from '@/common/decimal'
import { orderKinds } from '@/common/orders/order'
import { responseOf, ReportedError, type ApiEnvelope } from '@/common/reply'
import type { Services } from '@/common/services'
import { appConfig } from '@/common/settings'
import { channelOf, type Channel, type PaymentMethod } from './channels'
import { mallOrderState } from './mallOrderState'
import type { TakeReceipt } from './receipts'
import { readTicket, weChatOrder, type PayTicket } from './tickets'

/** A row of the pay sheet. */
export interface PayChannel extends Channel {
  /** By which its server knows it. */
  code: number
  id: string
  name: string
  /** The most that one payment may come to, in yuan; 0 for no limit. */
  limit: number
  /** What it can be paid from. */
  balance?: string
  /** The same in yuan, where it is known: it pays for nothing dearer. */
  available?: Yuan
  /** Why this person cannot choose it. */
  refusal?: string
  /** Leads elsewhere instead of being chosen. */
  open?: () => unknown
  /** Chosen until the person chooses another. */
  suggested?: boolean
  paymentConfigId?: string
  paymentConfigType?: number
}

/**
 * What a server says of an order and its payment. `closed`: the order was cancelled or has lapsed. `failed` tells the
 * buyer why they have to pay again, or with `isOver` why no more money is taken for the order.
 */
export type PayState = 'paid' | 'unpaid' | 'closed' | { failed: string; isOver?: boolean }

/**
 * How one server takes money: the mall's two generations stand here, every other area has a file with its own. What
 * it does fails with `ReportedError` once the person has read why.
 */
export type PayWay = (services: Services) => {
  list: () => Promise<PayChannel[]>
  /** What is said where there is no way to pay. */
  none?: string
  /** Above these ways, and on the button that pays, where its sheet says something else. */
  words?: { title: string; pay: string }
  /** What the person must say before he pays by this channel: a password, a yes. `false` leaves it at that. */
  agree?: (channel: PayChannel) => Promise<boolean>
  /** Begins a payment. A refusal by the server has its reply in `ReportedError`. */
  ticket: (channel: PayChannel, ordernum: string) => Promise<PayTicket>
  /**
   * Read before another payment, and after each one until its result is known. `payment` is the number of the last
   * payment that was started, where its ticket had one.
   */
  state: (ordernum: string, payment?: string) => Promise<PayState>
  /** Takes the receipt of a purchase in the App Store; whether the server has it now. */
  takeReceipt?: TakeReceipt
}

/** Gives the data of a reply; a refusal is told and fails. */
function accepted<Data>(reply: ApiEnvelope<Data> | undefined) {
  if (!reply) throw new ReportedError()
  if (reply.success && reply.data) return reply.data
  void toast(reply.message)
  throw new ReportedError(reply.message, reply)
}

const fundsCode = 104

interface Purchase {
  /** A franchise store buys: it has channels of its own. */
  isPurchase?: boolean
  /** The order is still to be placed. Only then can a franchise store pay for it from its funds. */
  isNew?: boolean
}

function isOffered({ code }: PayChannel, { isPurchase = false, isNew = false }: Purchase) {
  const { method } = channelOf(code)
  if (method === 'funds') return isPurchase && isNew
  return (method !== 'weChat' || appConfig.wxPayIsAppId) && isMethodAvailable(method)
}

const ofPhones: (PaymentMethod | undefined)[] = ['weChat', 'alipay', 'unionPay', 'sandPay', 'appStore']

/** Whether people can pay by it here: a browser reaches no payment app but by a link, and that only on a phone. */
export function isMethodAvailable(method: PaymentMethod | undefined) {
  if (method === 'link') return hasPhone() || osName() !== ''
  if (method === 'miniProgram') return hasWeChat()
  return !ofPhones.includes(method) || hasPayments()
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
      const reply = await responseOf(api.queryPurchaseBalance({ supplierId: shopId }))
      if (!reply) return undefined
      if (!reply.success || !reply.data) return void toast(reply.message)
      const { platformWalletBalance, supplierWalletBalance } = reply.data
      return {
        balance: `平台余额:${platformWalletBalance}；商户余额:${supplierWalletBalance}`,
        available: decimalMath.add(platformWalletBalance, supplierWalletBalance),
      }
    }

    const kindOfOrder = isPurchase
      ? orderKinds.purchase
      : orderType === 1
        ? orderKinds.ordinary
        : orderKinds.quickSale
    const openFunds = () => services.$common.routerJump(`${fundsPage}?shopId=${shopId ?? ''}`, 'redirectTo')

    return {
      state: (ordernum) => mallOrderState(services, ordernum, kindOfOrder),
      async list() {
        const usageScenario = isPurchase ? 1 : 2
        const [reply, inFunds] = await Promise.all([
          api.queryShopPayChannel({ paymentScenario, shopId, usageScenario }),
          funds(),
        ])
        const rows = accepted(reply).map((row): PayChannel => {
          const { paymentChannelNo: code, paymentConfigId, paymentConfigType } = row
          const leadsOn = code === fundsPageCode && orderType === 1
          return {
            ...channelOf(code),
            code,
            id: row.paymentChannelId,
            name: leadsOn ? '支付货款' : row.paymentChannelName,
            limit: orderType === 1 ? row.maxPaymentAmount : 0,
            ...(code === fundsCode && inFunds),
            ...(leadsOn && { open: openFunds }),
            paymentConfigId,
            paymentConfigType,
          }
        })
        // The way to another page stands last.
        return rows
          .filter((row) => isOffered(row, { isPurchase, isNew }))
          .sort((a, b) => Number(Boolean(a.open)) - Number(Boolean(b.open)))
      },
      async ticket({ method, id, paymentConfigId = '', paymentConfigType = '' as const }, ordernum) {
        if (method === 'bank') return { method, orderId: ordernum }
        if (method === 'weChat') {
          const sign = orderType === 2 ? api.getWxPayKey2 : api.getWxPayKey
          return { method, order: accepted(await sign({ orderId: ordernum })) }
        }
        const config = { paymentConfigId, paymentConfigType }
        const text = accepted(
          await api.mobilePay({ channelId: id, code: '', orderNumber: ordernum, orderType, ...config }),
        )
        return readTicket(method, text)
      },
    }
  }

const aMoment = 1000
const patience = 10

/**
 * Waits until an order that has been placed can be paid, and gives up after a while. With `every` it may be ready at
 * once, and is asked for again after so many ms.
 */
export async function waitUntilReady(isReady: () => Promise<boolean>, { every }: { every?: number } = {}) {
  for (let asked = 0; asked < patience; asked++) {
    showLoading('订单生成中...')
    if (!every || asked) await new Promise((done) => setTimeout(done, every ?? aMoment))
    const ready = await isReady().finally(hideLoading)
    if (ready) return
  }
  const late = '订单生成中,请稍后再试'
  void toast(late)
  throw new ReportedError(late)
}

interface PayBills extends Purchase {
  /** An order of goods scanned in a shop can be paid at once; others take a moment to be ready for Alipay. */
  isScanned?: boolean
}

/** The older list, and a bill for each payment. */
export const payBills =
  ({ isPurchase, isNew, isScanned = false }: PayBills = {}): PayWay =>
  (services) => {
    const api = bindApi(paymentApi, services)

    async function isReady(mainOrderNum: string) {
      const reply = await api.pollOrderCreated({ mainOrderNum })
      return reply?.success === true && Number(reply.code) === 200
    }

    async function bill(channel: PayChannel, ordernum: string) {
      const reply = await api.createPayBill({ channelId: channel.id, orderNo: ordernum })
      const { response } = accepted(reply)
      if (response) return response
      const nothing = '用户下单失败！请稍后再试'
      void toast(nothing)
      throw new ReportedError(nothing)
    }

    return {
      state: (ordernum) =>
        mallOrderState(services, ordernum, isPurchase ? orderKinds.purchase : orderKinds.ordinary),
      async list() {
        const reply = await api.listPayTypes({ modeCode: isPurchase ? 1 : 2, payMode: 1 })
        return accepted(reply)
          .map((row): PayChannel => ({
            ...channelOf(row.paymentChannel),
            code: row.paymentChannel,
            id: row.payChannelId,
            name: row.channelName,
            limit: row.maxAmount,
          }))
          .filter((row) => isOffered(row, { isPurchase, isNew }))
      },
      async ticket(channel, ordernum) {
        const { method } = channel
        if (method === 'bank') return { method, orderId: ordernum }
        const isAlipay = method === 'alipay'
        if (isAlipay && !isScanned) await waitUntilReady(() => isReady(ordernum))
        if (channel.code === 2 || (isAlipay && isScanned))
          return readTicket(method, accepted(await api.getAliPayKey({ order_id: ordernum })).payString)
        const signed = await bill(channel, ordernum)
        if (typeof signed === 'string') return readTicket(method, signed)
        if (signed.payString) return readTicket(method, signed.payString)
        return { method: 'weChat', order: weChatOrder(signed) }
      },
    }
  }
