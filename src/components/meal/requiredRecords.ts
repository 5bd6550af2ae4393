import { modal } from '@/kit'
import { bindApi } from '@/common/api/endpoint'
import { mealAccountApi } from '@/common/api/mealAccount'
import { withRefusal, type Success } from '@/common/reply'
import type { Services } from '@/common/services'
import { offerToCreate } from '../states/offerToCreate'

interface Offer {
  missing: string
  confirmText: string
  /** The page that creates the record. */
  address: string
}

async function ensure<Data>(
  { $common, page }: Services,
  request: Promise<Success<Data>>,
  exists: (data: Data) => unknown,
  { missing, confirmText, address }: Offer,
) {
  const reply = await withRefusal(request)
  if (reply.success && exists(reply.data)) return true
  const isWanted = reply.success
    ? await modal(page, { title: '提示', content: missing, confirmText })
    : await offerToCreate(page, reply, confirmText)
  if (isWanted) $common.routerJump(`/pages_meal_coupon/account/${address}`)
  return false
}

/** Whether the user has a payment password for restaurants. If not, leads to the page that sets it. */
export const ensureMealPassword = (services: Services) =>
  ensure(services, bindApi(mealAccountApi, services).checkMealPassword(), (state) => state?.payPwdFlag, {
    missing: '你还未设置安全密码?',
    confirmText: '去设置',
    address: 'couponPassword',
  })

/** Whether the user has a bank card for withdrawals from restaurants. If not, leads to the page that binds it. */
export const ensureMealBankCard = (services: Services) =>
  ensure(services, bindApi(mealAccountApi, services).checkMealBankCard(), (card) => card?.bankCardNo, {
    missing: '你还未绑定银行卡?',
    confirmText: '去绑定',
    address: 'couponBankcard',
  })
