import { coverPage, toast, topPage, type RequestData } from '@/kit'
import { LoginExpiredCodes, noResponseTexts } from '../reply'
import { exchangeLiveAccount, liveAccount } from '../signIn/liveAccount'
import { currentUser, isSignedIn } from '../signIn/user'
import { callPortal, type PortalOptions, type PortalRequest } from './callPortal'
import type { RequestListener } from './listener'

/**
 * `$wxhttps`: requests of live rooms and short videos. When the portal's sign-in has expired, it is renewed with the
 * mall's sign-in without involving the user. Shows refusals before returning them.
 */
export function createPortalRequest(listener: RequestListener): PortalRequest {
  const sendSignedIn: PortalRequest = async <Data>(
    path: string,
    method?: string,
    data?: RequestData,
    options: PortalOptions = {},
  ) => {
    const page = topPage()
    const asking = currentUser()?.userId
    const account = liveAccount()
    const reply = account && (await callPortal<Data>(path, method, data, options))
    const hasEnded = reply?.data.success === false && LoginExpiredCodes.includes(reply.data.code)
    if (account && !hasEnded) return reply
    // The request is not repeated for another user who has signed in since.
    if (currentUser()?.userId !== asking) return undefined
    // Another request may have renewed it in the meantime.
    const isRenewed = liveAccount()?.accessToken !== account?.accessToken
    const exchanged = isRenewed ? undefined : await exchangeLiveAccount()
    if (isRenewed || exchanged?.success) return callPortal<Data>(path, method, data, options)
    if (!exchanged) return undefined
    // The sign-in to the mall has expired too.
    if (LoginExpiredCodes.includes(exchanged.code) && isSignedIn() && !options.quiet)
      setTimeout(() => listener.signInRequired(page), 2000)
    return { statusCode: 200, headers: {}, data: exchanged }
  }

  return async <Data>(path: string, method?: string, data?: RequestData, options: PortalOptions = {}) => {
    const { withAuth = true, showLoading, quiet } = options
    const uncover = showLoading ? coverPage() : undefined
    const reply = await (withAuth ? sendSignedIn : callPortal)<Data>(path, method, data, options)
    uncover?.()
    if (quiet || reply?.data.success) return reply
    if (!reply) listener.noResponse()
    void toast(reply ? reply.data.message : noResponseTexts.others)
    return reply
  }
}
