import type { UserInfo } from '../signIn/user'
import { json, mall, mallOnce, withLoading } from './endpoint'

/** An account of WeChat, as the mall takes it. */
export interface WeChatFields {
  avatar: string
  nickname: string
  openId: string
  type: '1'
}

const guest = { withAuth: false }

/** Ways to sign in without a password. */
export const otherSignInsApi = {
  /** `password` is the code that the phone has received. An account of WeChat is bound by the way. */
  smsLogin: mallOnce<UserInfo, { phone: string; password: string } & Partial<WeChatFields>>(
    '/api/common/smsLogin',
    guest,
  ),
  /** Code -1: nobody has bound this account of WeChat yet. */
  thirdPartyLogin: mall<UserInfo, WeChatFields>('/api/common/thirdPartyLogin', guest),
  /** By the code with which WeChat's own browser has sent its user back. */
  webSignIn: mall<UserInfo, { code: string }>('/api/common/webSignIn', guest),
  appleLogin: mall<
    (UserInfo & { needBind?: false }) | { needBind: true; uniqueNo: string },
    { platform: 'apple'; userId: string; identityToken: string }
  >('/oauth/apple/login', { ...json, ...withLoading }),
  /** Binds an Apple account to the owner of a phone, or to the user of an id who owns it. */
  bindApple: mallOnce<null, { oauthAccount: string; phone: string; code: string }>('/oauth/apple/bind', json),
  bindAppleToUser: mallOnce<null, { oauthAccount: string; phone: string; code: string; vrelId: string }>(
    '/oauth/apple/bindVrel',
    json,
  ),
  /** By the phone's own number, for which its carrier vouches. */
  autoPhoneLogin: mall<
    UserInfo,
    Record<'token' | 'openId' | 'equipment_type' | 'equipment_edition' | 'app_edition', string>
  >('/api/common/autoPhoneLogin', { ...guest, ...withLoading }),
}
