import { hideLoading, NoReply, request, showLoading as showMask, toast, type RequestData } from '@/kit'
import type { Navigation } from '../navigation'
import { Told, type ApiEnvelope } from '../reply'
import { appConfig } from '../settings'
import { dropStored, getStored } from '../stored'

export interface MealOptions {
  contentType?: string
  showLoading?: boolean
}

/**
 * `mealCouponPost`: all operations of the restaurant area go to one address, the operation's path in a header.
 * Gives the payload, and fails with `Told` once the user has read why.
 */
export function createMealRequest(navigation: Navigation) {
  return async <Data = unknown>(service: string, body?: RequestData, options?: MealOptions | null) => {
    const { contentType = 'application/json; charset=UTF-8', showLoading = false } = options ?? {}
    const signIn = getStored('userMealCouponInfo')
    if (showLoading) showMask()
    let reply: ApiEnvelope<Data>
    try {
      const answer = await request({
        url: appConfig.couponUrl,
        method: 'POST',
        data: body ?? {},
        contentType,
        headers: { service, client_version: 'app', ...(signIn && { token: signIn.token ?? '' }) },
      })
      reply = answer.data as ApiEnvelope<Data>
    } catch (error) {
      if (showLoading) hideLoading()
      if (!(error instanceof NoReply)) throw error
      void toast('请求失败')
      throw new Told()
    }
    if (showLoading) hideLoading()
    if (reply.success !== true) await toast(reply.message, { mask: true })
    if (reply.code === 200) return reply.data
    if (reply.code === 1011008) {
      setTimeout(() => {
        dropStored('userMealCouponInfo')
        void navigation.signInAgain('navigateTo')
      }, 1000)
    }
    throw new Told(reply.message, reply)
  }
}
