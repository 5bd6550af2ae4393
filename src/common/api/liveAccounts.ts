import type { ListPage } from '../reply'
import type { LiveAccountInfo } from '../signIn/user'
import { getStored } from '../stored'
import { mine, portal } from './endpoint'

/** Accounts of the live portal. */
export const liveAccountsApi = {
  /** The user's own, as it is now. */
  getAccountByUser: portal<LiveAccountInfo | null>('/portal/accountInfo/getAccountByUser', {
    showLoading: true,
    own({ userId, kelvoUserId }) {
      const user = getStored('userInfo') || undefined
      return { userId, kelvoUserId, id: user?.userId, phone: user?.phone }
    },
  }),
  getAccountById: portal<
    { accountId: string; accountName: string; accountAvatar: string } | null,
    { id: string }
  >('/portal/accountInfo/getAccountById'),
  editAccount: portal<
    unknown,
    {
      accountId: string
      accountType: unknown
      source: unknown
      accountName?: string
      accountAvatar?: string
    }
  >('/portal/accountInfo/editAccount'),
  listFollowedAccounts: portal<ListPage<unknown>, { accountId: string }>('/portal/accountInfo/getFollowList'),
  /** How far the review of a future anchor has come. */
  getAnchorRecord: portal<{ verifyStatus: number; verifyReason: string } | null>('/portal/anchor/record', {
    method: 'GET',
    ...mine,
  }),
  getAgreement: portal<{ context: string } | null, { appType: 1; status: 1; code: string }>(
    '/portal/agreement/get',
  ),
}
