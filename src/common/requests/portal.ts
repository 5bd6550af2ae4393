import {
  hideLoading,
  jsonType,
  NoReply,
  showLoading as showMask,
  toast,
  topPage,
  type Page,
  type RequestData,
} from '@/kit'
import type { Navigation } from '../navigation'
import { isLoginExpired, type ApiEnvelope } from '../reply'
import { appConfig } from '../settings'
import { getStored } from '../stored'
import { ask } from './ask'
import type { MallOptions, MallRequest } from './mall'
import { leaveWhenOffline } from './offline'

const successCodes = ['200', '8100', '8011']

/**
 * `$wxhttps`: the requests of live rooms and short videos. Gives the whole answer, or nothing when none came or
 * the portal refused: of that the user knows already.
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
    if (showLoading) showMask()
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
      })
      if (successCodes.includes(String(reply.data.code))) return reply
      void refused(reply.data, page)
    } catch (error) {
      if (!(error instanceof NoReply)) throw error
      void leaveWhenOffline(navigation)
    } finally {
      if (showLoading) hideLoading()
    }
    return undefined
  }
}
