import { jsonType, NoReply, type RequestData } from '@/kit'
import { appConfig } from '../settings'
import { currentUser, type LiveAccount } from '../signIn/user'
import { callServer } from './callServer'
import type { EnvelopeRequest, MallOptions } from './mall'

export interface PortalOptions extends MallOptions {
  /** Fields that identify the user. They come from the sign-in, never from a page or its address. */
  userFields?: (me: LiveAccount) => object
  /** Signs the request with an account that is not stored yet. */
  account?: LiveAccount
  /** Codes that mean success. Every other code is a refusal. */
  successCodes?: readonly number[]
}

export type PortalRequest = EnvelopeRequest<PortalOptions>

/** Codes that mean success. What 8100 and 8011 mean beyond that depends on the request. */
const portalCodes = [200, 8100, 8011]

/** Sends a request to the portal with the stored live account, without messages, and without renewing its sign-in. */
export const callPortal: PortalRequest = async <Data>(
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
  const me = account ?? (withAuth ? currentUser()?.dream : undefined)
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
