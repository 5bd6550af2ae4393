import { coverPage, jsonType, NoReply, toast, topPage, type Page, type RequestData } from '@/kit'
import type { Navigation } from '../navigation'
import { isLoginExpired, type ApiEnvelope } from '../reply'
import { appConfig } from '../settings'
import { getStored } from '../stored'
import { ask } from './ask'
import type { MallOptions, MallRequest } from './mall'
import { leaveWhenOffline } from './offline'

const agreeing = [200, 8100, 8011, '200', '8100', '8011']

/**
 * `$wxhttps`: the requests of live rooms and short videos. Gives the whole answer, or nothing when none came. Of a
 * refusal the user knows already.
 */
export function createPortalRequest(navigation: Navigation): MallRequest {
  async function refused({ code, message }: ApiEnvelope, page: Page | undefined) {
    await toast(message)
    if (isLoginExpired(code)) setTimeout(() => void navigation.leaveForLogin(page), 2000)
  }

  return async <Data>(path: string, method = 'GET', data?: RequestData, options: MallOptions = {}) => {
    const { timeout, withAuth = true, showLoading = false, contentType = jsonType } = options
    const page = topPage()
    const token = withAuth && (getStored('userInfo') || undefined)?.dream?.accessToken
    // Without a live account the portal would only refuse: pages get one first.
    if (withAuth && !token) return undefined
    const uncover = showLoading ? coverPage() : undefined
    try {
      const reply = await ask<Data>({
        url: appConfig.wxUrl + path,
        method,
        data,
        timeout,
        contentType,
        headers: {
          os: 'wx',
          env: 'prod',
          appId: appConfig.portalAppId,
          ...(token && { Authorization: `Bearer ${token}` }),
        },
        agreeing,
      })
      if (!reply.data.success) void refused(reply.data, page)
      return reply
    } catch (error) {
      if (!(error instanceof NoReply)) throw error
      void leaveWhenOffline(navigation)
      return undefined
    } finally {
      uncover?.()
    }
  }
}
