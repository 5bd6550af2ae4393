import type { UserInfo } from '../signIn/user'
import { mall, mall2, mall2Once, mallOnce, post } from './endpoint'

/** What somebody has to settle before he closes his account: orders of a list, or the money of an account. */
export type Unfinished =
  | 'memberOrders'
  | 'quickSales'
  | 'purchases'
  | 'salesPurchases'
  | 'shopOrders'
  | 'supplies'
  | 'pickUps'
  | 'sales'
  | 'register'
  | 'vouchers'
  | 'commission'
  | 'funds'
  | 'liveIncome'

/** What a person changes of his own account, until he closes it. */
export const accountApi = {
  /** Phone and password travel encrypted. */
  setPassword: mallOnce<null, { code: string; phone: string | undefined; pwd: string | undefined }>(
    '/api/omryuser/setPassword',
  ),
  updateUserAttr: mall<
    null,
    { id: string } & ({ attr: 'avatar'; avatar: string } | { attr: 'nikeName'; attrValue: string })
  >('/api/omryuser/updateUserAttr'),

  /** Refuses while something is still open, and says what. The code can be an `Unfinished`. */
  cancellationPreCheck: mall2<null>('/api/omryuser/cancellationPreCheck'),
  smsCodeCheck: mall2Once<null, { password: string; phone: string }>('/api/omryuser/smsCodeCheck'),
  logoutUser: mall<null>('/api/omryuser/logoutUser'),

  /** Advertising by other parties: "1" on, "0" off. */
  managementAD: post<null, { isClose: UserInfo['adManagement'] }>('/api/managementAD'),
}
