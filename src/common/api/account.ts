import type { UserInfo } from '../signIn/user'
import { mall, mall2, mall2Once, mallOnce, msgFirst, post } from './endpoint'
import { openPaths } from './openPaths'

/** What keeps an account from being closed: open orders of a list, or money left in an account. @open */
export type ClosureObstacle =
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

/** Changes to the user's own account, and closing it. */
export const accountApi = {
  /** Phone and password are encrypted. */
  setPassword: mallOnce<null, { code: string; phone: string | undefined; pwd: string | undefined }>(
    '/api/omryuser/setPassword',
    msgFirst,
  ),
  updateUserAttr: mall<
    null,
    { id: string } & ({ attr: 'avatar'; avatar: string } | { attr: 'nikeName'; attrValue: string })
  >(openPaths.account.updateUserAttr, msgFirst),

  /** Checks whether the account can be closed. A refusal's code can be a `ClosureObstacle` that names the obstacle. */
  cancellationPreCheck: mall2<null>(openPaths.account.cancellationPreCheck),
  smsCodeCheck: mall2Once<null, { password: string; phone: string }>(openPaths.account.smsCodeCheck),
  logoutUser: mall<null>('/api/omryuser/logoutUser'),

  /** Personalised third-party ads: "1" on, "0" off. */
  managementAD: post<null, { isClose: UserInfo['adManagement'] }>('/api/managementAD'),
}
