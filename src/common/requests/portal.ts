import { coverPage, jsonType, NoReply, toast, topPage, type RequestData } from '@/kit'
import { isSignedIn, type Navigation } from '../navigation'
import { isLoginExpired, noResponseTexts } from '../reply'
import { appConfig } from '../settings'
import { exchangeLiveAccount, liveAccount } from '../signIn/liveAccount'
import { currentUser, type LiveAccount } from '../signIn/user'
import { callServer } from './callServer'
import type { EnvelopeRequest, MallOptions } from './mall'
import { showOfflinePage } from './offline'

export interface PortalOptions extends MallOptions {
  /** Fields that name the user himself. They come from his sign-in, never from a page or its address. */
  userFields?: (me: LiveAccount) => object
  /** Signs the request with an account that is not stored yet. */
  account?: LiveAccount
  /** The codes that count as a success. Every other code is a refusal. */
  successCodes?: readonly number[]
}

/** Of refusals, too, the user knows already. */
export type PortalRequest = EnvelopeRequest<PortalOptions>

/** The codes with which `$wxhttps` hands a response over. What 8100 and 8011 mean depends on the request. */
export const portalCodes = [200, 8100, 8011]

const send: PortalRequest = async <Data>(
  path: string,
  method = 'GET',
  data?: RequestData,
  {
    userFields: own,
    timeout,
    contentType = jsonType,
    withAuth = true,
    account,
    idempotencyKey,
    successCodes = portalCodes,
    optional,
  }: PortalOptions = {},
) => {
  const me = account ?? (withAuth ? liveAccount() : undefined)
  try {
    return await callServer<Data>({
      url: appConfig.wxUrl + path,
      method,
      data: own && me ? { ...(data as object), ...own(me) } : data,
      timeout,
      contentType,
      idempotencyKey,
      optional,
      headers: {
        os: 'wx',
        env: 'prod',
        appId: appConfig.portalAppId,
        ...(me && { Authorization: `Bearer ${me.accessToken}` }),
      },
      successCodes: [...successCodes, ...successCodes.map(String)],
    })
  } catch (error) {
    if (!(error instanceof NoReply)) throw error
    return undefined
  }
}

/**
 * `$wxhttps`: the requests of live rooms and short videos. Their server ends its sign-ins by itself: who is signed in to
 * the mall gets a new one without noticing.
 */
export function createPortalRequest(navigation: Navigation): PortalRequest {
  const sendSignedIn: PortalRequest = async <Data>(
    path: string,
    method?: string,
    data?: RequestData,
    options: PortalOptions = {},
  ) => {
    const page = topPage()
    const asking = currentUser()?.userId
    const former = liveAccount()
    const reply = former && (await send<Data>(path, method, data, options))
    const hasEnded = reply?.data.success === false && isLoginExpired(reply.data.code)
    if (former && !hasEnded) return reply
    // Nobody asks again in the name of another, who has signed in meanwhile.
    if (currentUser()?.userId !== asking) return undefined
    // Another request may have renewed it meanwhile.
    const isRenewed = liveAccount()?.accessToken !== former?.accessToken
    const exchanged = isRenewed ? undefined : await exchangeLiveAccount(send)
    if (isRenewed || exchanged?.success) return send<Data>(path, method, data, options)
    if (!exchanged) return undefined
    // The sign-in to the mall has ended too.
    if (isLoginExpired(exchanged.code) && isSignedIn() && !options.quiet)
      setTimeout(() => void navigation.leaveForLogin(page), 2000)
    return { statusCode: 200, headers: {}, data: exchanged }
  }

  return async <Data>(path: string, method?: string, data?: RequestData, options: PortalOptions = {}) => {
    const { withAuth = true, showLoading, quiet } = options
    const uncover = showLoading ? coverPage() : undefined
    const reply = await (withAuth ? sendSignedIn : send)<Data>(path, method, data, options)
    uncover?.()
    if (quiet || reply?.data.success) return reply
    if (!reply) void showOfflinePage(navigation)
    void toast(reply ? reply.data.message : noResponseTexts.others)
    return reply
  }
}
