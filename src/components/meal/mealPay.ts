import { md5 } from '@noble/hashes/legacy.js'
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'
import { addressOf, modal, toast } from '@/kit'
import { withTimeout } from '@/common/additionalRequests'
import { bindApi } from '@/common/api/endpoint'
import type { Yuan } from '@/common/api/goods'
import {
  mealOrdersApi,
  type MealCoupons,
  type MealOrderType,
  type MealPoints,
  type UnifiedPayment,
} from '@/common/api/mealOrders'
import { decimalMath } from '@/common/decimal'
import { couponsNeeded, pointsNeeded, worthOf } from '@/common/meals/coupons'
import { mealKinds } from '@/common/meals/kinds'
import { paymentDeadline } from '@/common/meals/orderTexts'
import { responseOf, ReportedError } from '@/common/reply'
import { serverNow } from '@/common/serverClock'
import { startedPaymentOf } from '@/common/storedPayments'
import type { Channel } from '../payment/channels'
import { requestPayPassword } from '../payment/requestPayPassword'
import { isMethodAvailable, type PayChannel, type PaymentProvider } from '../payment/paymentProviders'
import { readText, weChatOrder, type PayTicket } from '../payment/tickets'
import { ensureMealPassword } from './requiredRecords'

const channels: Record<number, Channel> = {
  1: { icon: 'weChat', method: 'weChat' },
  2: { icon: 'alipay', method: 'alipay' },
  3: { icon: 'quickPass', method: 'link' },
  4: { icon: 'funds', method: 'balance' },
  5: { icon: 'other', method: 'balance' },
  6: { icon: 'funds', method: 'balance' },
  7: { icon: 'transfer' },
  8: { icon: 'coupon', method: 'balance' },
}
const storedMoney = 6

type Balance = Pick<PayChannel, 'balance' | 'available'>
/** The channels that pay from a balance at the restaurant, by type of order. */
const balanceChannels: Record<MealOrderType, number[]> = { 1: [5, 6, 8], 2: [], 3: [4] }

/** The coupons or points that a payment uses, under the names that orders and payments share. */
type PaymentUnits = Pick<
  UnifiedPayment,
  'bonusPoints' | 'consumeCouponNum' | 'couponMealInflatedValue' | 'platformCfgId'
>

interface Due {
  type: MealOrderType
  shopId: string
  amount: Yuan
}

/**
 * How a restaurant takes payments: by the phone's payment services, or from the user's balances at the restaurant.
 * Channels that can cover the amount come first, and the first one is preselected, so that a bill is paid with two
 * taps.
 */
export function mealPay({ type, shopId, amount }: Due) {
  let points: MealPoints | undefined
  let coupons: MealCoupons | undefined
  let password = ''

  function unitsFor(channel: number): PaymentUnits {
    if (channel === 5 && points)
      return {
        bonusPoints: pointsNeeded(amount, points.mealVouchersCashRate),
        platformCfgId: points.platformCfgId,
      }
    if (channel === 8 && coupons) {
      const { mealCouponPrice: price, platformCfgId } = coupons
      return { consumeCouponNum: couponsNeeded(amount, price), couponMealInflatedValue: price, platformCfgId }
    }
    return {}
  }

  /** Coupons can only be used whole, so they may be worth more than the bill. No change is given. */
  function costOf(channel: number) {
    const { consumeCouponNum } = unitsFor(channel)
    if (!consumeCouponNum || !coupons) return ''
    const count = Math.min(consumeCouponNum, coupons.mealCouponNum)
    const value = decimalMath.multiply(count, coupons.mealCouponPrice)
    const noChange = decimalMath.compare(value, amount) > 0 ? '，不找零' : ''
    return `将使用餐券${count}张，价值￥${value}${noChange}。\n`
  }

  const provider: PaymentProvider = (services) => {
    const api = bindApi(mealOrdersApi, services)
    const { routerJump } = services.$common

    async function fail(words: string): Promise<never> {
      void toast(words)
      throw new ReportedError(words)
    }

    /** The user's balances at the restaurant, by the channel that pays from them. */
    const loadBalance: Record<number, () => Promise<Balance>> = {
      async 4() {
        const { data } = await api.mealGoodsBalance({ shopId })
        return { balance: `余额：${data ?? 0}`, available: data ?? 0 }
      },
      async 5() {
        const { data } = await api.mealPoints({ shopId })
        points = data ?? undefined
        const available = Number(decimalMath.multiply(data?.points, data?.mealVouchersCashRate))
        return { balance: `可用余额：${data?.points ?? 0} 可抵扣:￥${available}`, available }
      },
      async 6() {
        const { data } = await api.mealBalance({ shopId })
        return { balance: `余额:￥${data ?? 0}`, available: data ?? 0 }
      },
      async 8() {
        const { data } = await api.mealCoupons({ shopId })
        coupons = data ?? undefined
        const available = worthOf(data?.mealCouponNum ?? 0, data?.mealCouponPrice ?? 0)
        return { balance: `可用数量:${data?.mealCouponNum ?? 0}张 可抵扣:￥${available}`, available }
      },
    }
    /** A balance that failed to load is requested again before it is used. */
    const failedBalance = { balance: '余额加载失败' }

    async function stateOf(buyOrderNo: string) {
      const { data } = await api.findMealOrder({ buyOrderNo })
      // The restaurant's staff still has to confirm the payment, so the order must not be paid again.
      if (data?.payState === 'PAY_PENDING') return fail('支付待审核，请稍后查询')
      if (data?.payState === 'PAY_CANCEL') return 'closed'
      if (data?.payState === 'UNPAID') {
        // Servers may report an expired order as unpaid until it is cancelled. A late payment can still arrive.
        const isExpired = serverNow() > (paymentDeadline(data) ?? Infinity)
        return isExpired && !startedPaymentOf(buyOrderNo) ? 'closed' : 'unpaid'
      }
      return data?.payState === 'PAID' ? 'paid' : 'unknown'
    }

    async function ticketOf(channel: number, orderNo: string): Promise<PayTicket> {
      const { data } = await api.startMealPayment({ orderNo })
      const prepaid = String(data?.prepayid ?? '')
      if (!data || !prepaid) return fail('支付数据获取失败')
      if (channel === 1) return { method: 'weChat', order: weChatOrder(data), payment: orderNo }
      if (channel === 2) return { method: 'alipay', order: prepaid, payment: orderNo }
      const payData = readText(prepaid, 'payData')
      return payData ? { method: 'link', address: payData, payment: orderNo } : fail('云闪付支付地址为空')
    }

    return {
      words: { title: '选择支付方式', pay: '立即支付', cancelled: '用户取消支付' },
      emptyText: '暂无支付方式哦',
      async listChannels() {
        const requests = balanceChannels[type].map(async (code) => [
          code,
          (await withTimeout(loadBalance[code]!())) ?? failedBalance,
        ])
        const [{ data }, loadedBalances] = await Promise.all([
          api.listMealChannels({ type }),
          Promise.all(requests),
        ])
        const balances = Object.fromEntries(loadedBalances) as Record<number, Balance>
        const rows = (data ?? []).map(({ code, name }): PayChannel => ({
          ...(channels[code] ?? { icon: 'other' }),
          ...balances[code],
          code,
          id: `m${code}`,
          name,
          limit: 0,
          ...(code === 7 && {
            open: () => routerJump(addressOf('/pages_meal_coupon/paymentforPay/index', { shopId })),
          }),
        }))
        const suffices = ({ method, available }: PayChannel) =>
          available === undefined ? method !== 'balance' : decimalMath.compare(available, amount) >= 0
        const [first, ...others] = rows
          .filter(({ method }) => isMethodAvailable(method))
          .sort((a, b) => Number(suffices(b)) - Number(suffices(a)))
        return first ? [{ ...first, suggested: suffices(first) && !first.open }, ...others] : []
      },

      async confirm({ code, method, available }) {
        if (method !== 'balance') return true
        if (available === undefined) {
          const loaded = await responseOf(loadBalance[code]!())
          if (!loaded) return fail('余额加载失败，请稍后再试')
          if (decimalMath.compare(loaded.available, amount) < 0) return fail('余额不足!')
        }
        if (code !== storedMoney)
          return modal(services.page, {
            title: '确认支付',
            content: costOf(code) + mealKinds[type].warning,
            confirmText: '确认',
          })
        if (!(await ensureMealPassword(services))) return false
        return Boolean((password = (await requestPayPassword(services.page)) ?? ''))
      },

      async createTicket({ code, method }, orderNo) {
        if (method === 'balance') {
          const payPwd = code === storedMoney ? bytesToHex(md5(utf8ToBytes(password))) : undefined
          const { data } = await api.payMealOrder({ orderNo, payChannel: code, payPwd, ...unitsFor(code) })
          // An empty response does not tell whether the balance was charged.
          const isPaid = Boolean(data) || (await stateOf(orderNo)) === 'paid'
          return isPaid ? { method } : fail('未收到支付结果，请稍后查询')
        }
        const request = { amount, orderType: type, typeOrderNo: orderNo, payChannel: code }
        const { data } = await api.createMealPayment(request)
        return data?.orderNo ? ticketOf(code, data.orderNo) : fail('支付数据获取失败')
      },

      async readState(buyOrderNo, orderNo) {
        const payment = orderNo && (await api.getMealPayment({ orderNo })).data
        if (payment && payment.payState === 3) return { failed: '订单支付失败' }
        return payment && payment.payState === 2 ? 'paid' : stateOf(buyOrderNo)
      },
    }
  }
  return { provider, unitsFor }
}
