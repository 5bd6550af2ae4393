import type { Encrypted } from '../cipher'
import type { UserInfo } from '../signIn/user'
import { mall, mall2, mallOnce, msgFirst, post, quiet } from './endpoint'
import { openPaths } from './openPaths'

export interface SmsCodeRequest {
  /** Set when the page offers a choice of countries. */
  countryCode?: string
  mobile: string
  /** A signature proving that the request comes from this app. */
  sign: string
}

export const signInApi = {
  /** Phone and password are encrypted. */
  passwordLogin: mall<Encrypted<UserInfo>, { phone: string | undefined; pwd: string | undefined }>(
    openPaths.signIn.passwordLogin,
    { withAuth: false },
  ),
  logout: post<null>('/api/common/logout', { quiet: true }),

  sendSmsCode: mall2<null, SmsCodeRequest>(openPaths.signIn.sendSmsCode),
  /** For a registration or sign-in: the stored token belongs to another user, or has expired. */
  sendSignInCode: mall2<null, SmsCodeRequest>(openPaths.signIn.sendSmsCode, { withAuth: false }),
  /** Finds the referrer by id or phone. Returns the value for `relationUserId` in `registerUser`. */
  queryReferrer: mall<string, { user_Id: string }>('/api/common/omryuser/queryUserByIdtwo'),
  /** Phone and password are encrypted. */
  registerUser: mallOnce<
    null,
    { code: string; phone: string | undefined; pwd: string | undefined; relationUserId: string | undefined }
  >('/api/common/addNewUserBySmsByReUserId'),
  forgetPassword: mallOnce<null, { pwd: string; rePwd: string; phone: string; code: string }>(
    '/api/common/omryuser/forgetPassword',
    msgFirst,
  ),

  /** Registers this phone for the signed-in user's push messages. */
  bindRegistrationIDWithToken: mall<null, { registrationId: string }>(
    openPaths.signIn.bindRegistrationIDWithToken,
    quiet,
  ),
}
