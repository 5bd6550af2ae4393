import { coverPage, jsonType, NoReply, toast, topPage, type RequestData } from '@/kit'
import { isSignedIn, currentUser, type LiveAccount } from '../signIn/user'
import type { Navigation } from '../navigation'
import { LoginExpiredCodes, noResponseTexts } from '../reply'
import { appConfig } from '../settings'
import { exchangeLiveAccount, liveAccount } from '../signIn/liveAccount'
import { callServer } from './callServer'
import type { EnvelopeRequest, MallOptions } from './mall'
import { showOfflinePage } from './offline'

export interface PortalOptions extends MallOptions {
  /** Fields that identify the user. They come from the sign-in, never from a page or its address. */
  userFields?: (me: LiveAccount) => object
  /** Signs the request with an account that is not stored yet. */
  account?: LiveAccount
  /** Codes that mean success. Every other code is a refusal. */
  successCodes?: readonly number[]
}

/** Shows refusals to the user before returning them. */
export type PortalRequest = EnvelopeRequest<PortalOptions>

/** Codes that mean success. What 8100 and 8011 mean beyond that depends on the request. */
const portalCodes = [200, 8100, 8011]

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
  }: PortalOptions = {},
) => {
  const me = account ?? (withAuth ? liveAccount() : undefined)
  try {
    return await callServer<Data>({
      url: appConfig.wxUrl + path,
      path,
      method,
      data: own && me ? { ...(data as object), ...own(me) } : data,
      timeout,
      contentType,
      idempotencyKey,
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
 * `$wxhttps`: requests of live rooms and short videos. When the portal's sign-in has expired, it is renewed with the
 * mall's sign-in without involving the user.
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
    const account = liveAccount()
    const reply = account && (await send<Data>(path, method, data, options))
    const hasEnded = reply?.data.success === false && LoginExpiredCodes.includes(reply.data.code)
    if (account && !hasEnded) return reply
    // The request is not repeated for another user who has signed in since.
    if (currentUser()?.userId !== asking) return undefined
    // Another request may have renewed it in the meantime.
    const isRenewed = liveAccount()?.accessToken !== account?.accessToken
    const exchanged = isRenewed ? undefined : await exchangeLiveAccount(send)
    if (isRenewed || exchanged?.success) return send<Data>(path, method, data, options)
    if (!exchanged) return undefined
    // The sign-in to the mall has expired too.
    if (LoginExpiredCodes.includes(exchanged.code) && isSignedIn() && !options.quiet)
      setTimeout(() => void navigation.signInFor(page), 2000)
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
