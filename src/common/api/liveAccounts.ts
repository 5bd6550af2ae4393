import { currentUser, type LiveAccountInfo } from '../signIn/user'
import { portal, portalWithCodes, withAccountId } from './endpoint'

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
  /** `accountType` and `source` are sent back unchanged. */
  editAccount: portalWithCodes<
    unknown,
    Pick<LiveAccountInfo, 'accountType' | 'source'> & { accountName?: string; accountAvatar?: string }
  >('/portal/accountInfo/editAccount', withAccountId),
  /** The review state of an application to become an anchor. */
  getAnchorRecord: portalWithCodes<{ verifyStatus: number; verifyReason: string } | null>(
    '/portal/anchor/record',
    { method: 'GET', ...withAccountId },
  ),
  getAgreement: portal<{ context: string } | null, { appType: 1; status: 1; code: 'usragr' | 'rechar' }>(
    '/portal/agreement/get',
  ),
}
