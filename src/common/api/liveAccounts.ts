import type { ListPage } from '../reply'
import type { LiveAccount, LiveAccountInfo } from '../signIn/user'
import { portal } from './endpoint'

/** Accounts of the live portal. */
export const liveAccountsApi = {
  /** Exchanges the mall's token, without "Bearer ", for a live account. */
  vrelTokenLogin: portal<LiveAccount | null, { token: string }>('/portal/accountLogin/vrelTokenLogin', {
    withAuth: false,
    timeout: 6_000,
  }),
  getAccountByUser: portal<
    LiveAccountInfo | null,
    { userId: string; id: string; phone: string; kelvoUserId: string | undefined }
  >('/portal/accountInfo/getAccountByUser'),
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
  getAnchorRecord: portal<{ verifyStatus: number; verifyReason: string } | null, { accountId: string }>(
    '/portal/anchor/record',
    { method: 'GET' },
  ),
  getAgreement: portal<{ context: string } | null, { appType: 1; status: 1; code: string }>(
    '/portal/agreement/get',
  ),
}
