import { currentUser, type LiveAccountInfo } from '../signIn/user'
import { portal, portalWithCodes, withAccountId } from './endpoint'

const editAccount = '/portal/accountInfo/editAccount'
/** Sent back with each change of an account. */
type UnchangedFields = Pick<LiveAccountInfo, 'accountType' | 'source'>

/** Accounts of the live portal. */
export const liveAccountsApi = {
  /** The user's own account with its current data. */
  getAccountByUser: portal<LiveAccountInfo | null>('/portal/accountInfo/getAccountByUser', {
    userFields({ userId, kelvoUserId }) {
      const user = currentUser()
      return { userId, kelvoUserId, id: user?.userId, phone: user?.phone }
    },
  }),
  getAccountById: portalWithCodes<LiveAccountInfo | null, { id: string }>(
    '/portal/accountInfo/getAccountById',
  ),
  /** Only code 200 changes the name. */
  renameAccount: portal<unknown, UnchangedFields & { accountName: string }>(editAccount, withAccountId),
  changeAvatar: portalWithCodes<unknown, UnchangedFields & { accountAvatar: string }>(
    editAccount,
    withAccountId,
  ),
  /** The review state of an application to become an anchor. */
  getAnchorRecord: portalWithCodes<{ verifyStatus: number; verifyReason: string } | null>(
    '/portal/anchor/record',
    { method: 'GET', ...withAccountId },
  ),
  getAgreement: portal<{ context: string } | null, { appType: 1; status: 1; code: 'usragr' | 'rechar' }>(
    '/portal/agreement/get',
  ),
}
