import { md5 } from '@noble/hashes/legacy.js'
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'
import { addressOf, modal, toast } from '@/kit'
import { bindApi } from '@/common/api/endpoint'
import type { Yuan } from '@/common/api/goods'
import { mealAccountApi } from '@/common/api/mealAccount'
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
import { dataOf, Told } from '@/common/reply'
import type { Channel } from '../payment/channels'
import { askPayPassword } from '../payment/askPayPassword'
import { isWithinReach, type PayChannel, type PayWay } from '../payment/payWays'
import { weChatOrder, type PayTicket } from '../payment/tickets'

const channels: Record<number, Channel> = {
  1: { icon: 'weChat', road: 'weChat' },
  2: { icon: 'alipay', road: 'alipay' },
  3: { icon: 'quickPass', road: 'link' },
  4: { icon: 'funds', road: 'balance' },
  5: { icon: 'other', road: 'balance' },
  6: { icon: 'funds', road: 'balance' },
  7: { icon: 'transfer' },
  8: { icon: 'coupon', road: 'balance' },
}
const stored = 6

/** What coupons and points an amount takes, as orders and payments name it. */
type Taken = Pick<
  UnifiedPayment,
  'bonusPoints' | 'consumeCouponNum' | 'couponMealInflatedValue' | 'platformCfgId'
>

interface Due {
  type: MealOrderType
  shopId: string
  amount: Yuan
}

/**
 * How a restaurant takes money: by the phone's payment services, or from what the person has there. What suffices
 * stands first, and the first is chosen, so that a bill is paid with two taps.
 */
export function mealPay({ type, shopId, amount }: Due) {
  let points: MealPoints | undefined
  let coupons: MealCoupons | undefined
  let password = ''

  function taken(channel: number): Taken {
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

  const way: PayWay = (services) => {
    const api = bindApi({ ...mealOrdersApi, ...mealAccountApi }, services)
    const { routerJump } = services.$common

    async function fail(words: string): Promise<never> {
      void toast(words)
      throw new Told(words)
    }

    /** What the person has at the restaurant, by channel. */
    async function balances(): Promise<Record<number, Pick<PayChannel, 'balance' | 'available'>>> {
      if (type === '2') return {}
      if (type === '3') {
        const balance = (await dataOf(api.mealGoodsBalance({ shopId }))) ?? 0
        return { 4: { balance: `余额：${balance}`, available: balance } }
      }
      const [had, kept, held] = await Promise.all([
        dataOf(api.mealPoints({ shopId })),
        dataOf(api.mealBalance({ shopId })),
        dataOf(api.mealCoupons({ shopId })),
      ])
      points = had ?? undefined
      coupons = held ?? undefined
      const pointsWorth = Number(decimalMath.multiply(had?.points, had?.mealVouchersCashRate))
      const couponsWorth = worthOf(held?.mealCouponNum ?? 0, held?.mealCouponPrice ?? 0)
      return {
        5: { balance: `可用余额：${had?.points ?? 0} 可抵扣:￥${pointsWorth}`, available: pointsWorth },
        6: { balance: `余额:￥${kept ?? 0}`, available: kept ?? 0 },
        8: {
          balance: `可用数量:${held?.mealCouponNum ?? 0}张 可抵扣:￥${couponsWorth}`,
          available: couponsWorth,
        },
      }
    }

    async function ticketOf(channel: number, orderNo: string): Promise<PayTicket> {
      const { data } = await api.startMealPayment({ orderNo })
      const prepaid = String(data?.prepayid ?? '')
      if (!data || !prepaid) return fail('支付数据获取失败')
      if (channel === 1) return { road: 'weChat', order: weChatOrder(data), payment: orderNo }
      if (channel === 2) return { road: 'alipay', order: prepaid, payment: orderNo }
      const { payData } = readRecord(prepaid)
      return payData ? { road: 'link', address: payData, payment: orderNo } : fail('云闪付支付地址为空')
    }

    return {
      async list() {
        const [reply, owned] = await Promise.all([api.listMealChannels({ type }), balances()])
        const rows = reply.data.map(({ code, name }): PayChannel => ({
          ...(channels[code] ?? { icon: 'other' }),
          ...owned[code],
          code,
          id: `m${code}`,
          name,
          limit: 0,
          ...(code === 7 && {
            open: () => routerJump(addressOf('/pages_meal_coupon/paymentforPay/index', { shopId })),
          }),
        }))
        const suffices = ({ available }: PayChannel) =>
          available === undefined || decimalMath.compare(available, amount) >= 0
        const [first, ...others] = rows
          .filter(({ road }) => isWithinReach(road))
          .sort((a, b) => Number(suffices(b)) - Number(suffices(a)))
        return first ? [{ ...first, suggested: suffices(first) && !first.open }, ...others] : []
      },

      async agree({ code, road }) {
        if (road !== 'balance') return true
        if (code !== stored)
          return modal({ title: '确认支付', content: mealKinds[type].warning, confirmText: '确认' })
        const { data } = await api.hasMealPassword()
        if (data?.payPwdFlag) return Boolean((password = (await askPayPassword()) ?? ''))
        if (await modal({ title: '提示', content: '你还未设置安全密码?', confirmText: '去设置' }))
          routerJump('/pages_meal_coupon/account/couponPassword')
        return false
      },

      async ticket({ code, road }, orderNo) {
        if (road === 'balance') {
          const payPwd = code === stored ? bytesToHex(md5(utf8ToBytes(password))) : undefined
          await api.payMealOrder({ orderNo, payChannel: code, payPwd, ...taken(code) })
          return { road }
        }
        const wish = { amount, orderType: type, typeOrderNo: orderNo, payChannel: code }
        const { data } = await api.createMealPayment(wish)
        return data?.orderNo ? ticketOf(code, data.orderNo) : fail('支付数据获取失败')
      },

      async state(buyOrderNo, orderNo) {
        const payment = orderNo && (await api.getMealPayment({ orderNo })).data
        if (payment && payment.payState === 3) return { failed: '订单支付失败' }
        const { data } = await api.findMealOrder({ buyOrderNo })
        return data?.payState === 'PAID' ? 'paid' : 'unpaid'
      },
    }
  }
  return { way, taken }
}

function readRecord(json: string): { payData?: string } {
  try {
    return JSON.parse(json) as { payData?: string }
  } catch {
    return {}
  }
}
