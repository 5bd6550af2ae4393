import type { Encrypted } from '../cipher'
import type { UserInfo } from '../signIn/user'
import { mall, mall2, mallOnce, post } from './endpoint'

export interface SmsCodeRequest {
  /** Where the page offers a choice of countries. */
  countryCode?: string
  mobile: string
  /** Proves to the server that this app asks. */
  sign: string
}

export const signInApi = {
  /** Phone and password travel encrypted. */
  passwordLogin: mall<Encrypted<UserInfo>, { phone: string | undefined; pwd: string | undefined }>(
    '/api/common/passwordLogin',
    { withAuth: false },
  ),
  logout: post<null>('/api/common/logout', { quiet: true }),

  sendSmsCode: mall2<null, SmsCodeRequest>('/api/common/sendSmsCode'),
  /** Finds who recommended the app, by his id or phone; gives him as `registerUser` names him. */
  queryReferrer: mall<string, { user_Id: string }>('/api/common/omryuser/queryUserByIdtwo'),
  /** Phone and password travel encrypted. */
  registerUser: mallOnce<
    null,
    { code: string; phone: string | undefined; pwd: string | undefined; relationUserId: string | undefined }
  >('/api/common/addNewUserBySmsByReUserId'),
  forgetPassword: mallOnce<null, { pwd: string; rePwd: string; phone: string; code: string }>(
    '/api/common/omryuser/forgetPassword',
  ),

  /** Lets push messages to the signed-in user reach this phone. */
  bindRegistrationIDWithToken: mall<null, { registrationId: string }>('/api/common/push/bind', {
    unasked: true,
  }),
}
