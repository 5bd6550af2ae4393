import type { UserInfo } from '../signIn/user'
import { json, mall, mallOnce, msgFirst, withLoading } from './endpoint'
import { openPaths } from './openPaths'

/** A WeChat account, in the mall's field names. */
export interface WeChatFields {
  avatar: string
  nickname: string
  openId: string
  type: '1'
}

const guest = { withAuth: false }

/** Sign-in without a password. */
export const otherSignInsApi = {
  /** `password` is the SMS code. With `WeChatFields`, the WeChat account is bound too. */
  smsLogin: mallOnce<UserInfo, { phone: string; password: string } & Partial<WeChatFields>>(
    '/api/common/smsLogin',
    { ...guest, ...msgFirst },
  ),
  /** Code -1 means that the WeChat account is not bound yet. */
  thirdPartyLogin: mall<UserInfo, WeChatFields>('/api/common/thirdPartyLogin', guest),
  /** `code` comes from WeChat's browser, which passes it when it redirects back to the app. */
  webSignIn: mall<UserInfo, { code: string }>(openPaths.signIn.webSignIn, guest),
  appleLogin: mall<
    (UserInfo & { needBind?: false }) | { needBind: true; uniqueNo: string },
    { platform: 'apple'; userId: string; identityToken: string }
  >('/oauth/apple/login', { ...json, ...withLoading }),
  /** Binds an Apple account to the owner of a phone number. `bindAppleToUser` also names the user's id. */
  bindApple: mallOnce<null, { oauthAccount: string; phone: string; code: string }>('/oauth/apple/bind', json),
  bindAppleToUser: mallOnce<null, { oauthAccount: string; phone: string; code: string; vrelId: string }>(
    '/oauth/apple/bindVrel',
    json,
  ),
  /** Signs in with the phone's own number, verified by the carrier. */
  autoPhoneLogin: mall<
    UserInfo,
    Record<'token' | 'openId' | 'equipment_type' | 'equipment_edition' | 'app_edition', string>
  >('/api/common/autoPhoneLogin', { ...guest, ...withLoading }),
}
