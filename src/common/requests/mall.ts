import {
  coverPage,
  formType,
  jsonType,
  NoReply,
  toast,
  topPage,
  type HttpReply,
  type RequestData,
} from '@/kit'
import { signParams } from '../cipher'
import { endsSignIn, noResponseText, type ApiEnvelope } from '../reply'
import { appConfig } from '../settings'
import type { Store } from '../store'
import { getStored } from '../stored'
import { callServer, type CallOptions } from './callServer'
import type { RequestListener } from './listener'

/** Always sent as JSON, whatever content type the request asks for. */
const jsonBodyPaths = [
  '/api/common/listAnchorGoods',
  '/api/live/getReservationState',
  '/api/live/reservationLive',
]

/** Frequent requests, and requests whose page shows their progress, do not trigger the app's loading view. */
const loadingExemptPaths = [
  '/api/shopcart/modifyCartGoodsCount',
  '/api/vrelorder/confirmGetProduct',
  '/api/wxpayment/weixinPayQrCode',
  '/api/alipayment/newAliOrder',
]

export interface MallOptions extends CallOptions {
  timeout?: number
  /** Whether to send the user's token. */
  withAuth?: boolean
}

/** Resolves to the whole response, or to undefined without a response. */
export type EnvelopeRequest<Options> = <Data = unknown>(
  path: string,
  method?: string,
  data?: RequestData,
  options?: Options,
) => Promise<HttpReply<ApiEnvelope<Data>> | undefined>

export type MallRequest = EnvelopeRequest<MallOptions>

/** `$http` and `$http2`: requests to the mall's own server. */
export function createMallRequests(store: Store, listener: RequestListener) {
  const create =
    (base: string, showsFailures: boolean): MallRequest =>
    async <Data>(path: string, method = 'GET', data?: RequestData, options: MallOptions = {}) => {
      const {
        timeout,
        withAuth = true,
        showLoading,
        quiet,
        contentType = formType,
        idempotencyKey,
        msgFirst,
      } = options
      const signature = signParams(data)
      const token = getStored('token')
      const page = topPage()
      const ended = loadingExemptPaths.includes(path) ? () => {} : store.beginRequest()
      const uncover = showLoading ? coverPage() : undefined
      try {
        const reply = await callServer<Data>({
          url: base + path,
          path,
          method,
          data,
          timeout,
          contentType: jsonBodyPaths.includes(path) ? jsonType : contentType,
          headers: { ...(signature && { 'x-signature': signature }) },
          readToken: withAuth ? () => getStored('token') : undefined,
          idempotencyKey,
          msgFirst,
        })
        if (withAuth && !quiet && endsSignIn(reply.data)) {
          if (token) listener.signInEnded(token)
          else listener.signInRequired(page)
        }
        return reply
      } catch (error) {
        if (!(error instanceof NoReply)) throw error
        if (quiet) return undefined
        listener.noResponse()
        if (showsFailures) void toast(noResponseText())
        return undefined
      } finally {
        uncover?.()
        ended()
      }
    }

  return { $http: create(appConfig.baseUrl, true), $http2: create(appConfig.Url, false) }
}
