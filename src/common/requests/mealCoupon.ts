import { coverPage, NoReply, toast, topPage, type RequestData } from '@/kit'
import type { Navigation } from '../navigation'
import { Told, unanswered } from '../reply'
import { appConfig } from '../settings'
import { dropStored, getStored } from '../stored'
import { ask } from './ask'

export interface MealOptions {
  contentType?: string
  showLoading?: boolean
}

/**
 * `mealCouponPost`: all operations of the restaurant area go to one address, the operation's path in a header.
 * Gives the payload, and fails with `Told` once the user has read why.
 */
export function createMealRequest(navigation: Navigation) {
  async function send<Data>(service: string, body: RequestData, contentType: string) {
    const signIn = getStored('userMealCouponInfo')
    const reply = await ask<Data>({
      url: appConfig.couponUrl,
      method: 'POST',
      data: body ?? {},
      contentType,
      headers: { service, client_version: 'app', ...(signIn && { token: signIn.token ?? '' }) },
      agreeing: [200],
    })
    return reply.data
  }

  return async <Data = unknown>(service: string, body?: RequestData, options?: MealOptions | null) => {
    const { contentType = 'application/json; charset=UTF-8', showLoading = false } = options ?? {}
    const page = topPage()
    const uncover = showLoading ? coverPage() : undefined
    try {
      const reply = await send<Data>(service, body, contentType)
      if (reply.success) return reply.data
      void toast(reply.message, { mask: true })
      if (reply.code === 1011008) {
        setTimeout(() => {
          dropStored('userMealCouponInfo')
          void navigation.leaveForLogin(page)
        }, 1000)
      }
      throw new Told(reply.message, reply)
    } catch (error) {
      if (!(error instanceof NoReply)) throw error
      void toast(unanswered.others)
      throw new Told()
    } finally {
      uncover?.()
    }
  }
}
