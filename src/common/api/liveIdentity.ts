import { currentUser, type LiveAccount } from '../signIn/user'
import type { PayoutCard } from './bankCards'
import { optional, portal, portalOnce, withAccountId, withPortalCodes } from './endpoint'

/** The bank card to which a live account's income goes. */
export interface LiveBankCard extends PayoutCard {
  id: string
}

/** The user by his live account and by that of the mall. */
const both = {
  userFields: ({ accountId }: LiveAccount) => ({
    accountId,
    vrelUserId: currentUser()?.userId,
  }),
}
/** These responses mean something else with 8011 or 8100 than with 200. */
const lookup = { method: 'GET', ...both, ...withPortalCodes }

type Certificate = { certifyId: string } | null

/** Who the owner of a live account is, his bank card, and his password for its money. */
export const liveIdentityApi = {
  /** Has no data when nobody has checked who he is. */
  getRealName: portal<{ realName: string } | null>('/portal/realNameInfo/local', {
    method: 'GET',
    ...withAccountId,
    ...withPortalCodes,
  }),
  getIdentity: portal<{ realName: string; idCardNo: string } | null>('/portal/realNameInfo/local/user/info', {
    ...withAccountId,
    ...optional,
  }),
  /** The code 8011 means that no card is bound. */
  getBoundCard: portal<LiveBankCard | null>('/portal/realNameInfo/bank', lookup),
  getBankCard: portal<LiveBankCard | null>('/portal/realNameInfo/local/bank', {
    ...withAccountId,
    ...optional,
  }),
  saveBankCard: portal<unknown, LiveBankCard>('/portal/realNameInfo/api/updateRealNameInfo', withAccountId),

  /** `payPassword` only says whether there is one. */
  getPasswordState: portal<{ payPassword?: string } | null>(
    '/portal/realNameInfo/local/user/realNameOrPaypassword',
    { ...withAccountId, ...optional },
  ),
  sendPasswordCode: portal<
    unknown,
    { phoneNumbers: string; templateCode: '2215067'; redisKeyEnum: 'update_password' }
  >('/portal/common/sms/sendLoginMessage'),
  savePassword: portalOnce<
    unknown,
    {
      payPassword: string
      rePayPassword: string
      reservePhone: string
      code: string | null
      templateCode: '2215067'
    }
  >('/portal/realNameInfo/api/updatePayPassword'),

  /** Becoming an anchor, or only proving who one is: each finds an earlier record, and checks a face. */
  getAnchorInfo: portal<unknown, { anchorType: 0 }>('/portal/anchor/info', lookup),
  getRealNameInfo: portal<unknown, { anchorType: 0 }>('/portal/realNameInfo', lookup),
  /** Takes the phone's meta information. The code 8100 means that the user has already been verified. */
  initFaceVerify: portal<Certificate, object>('/portal/anchor/api/initFaceVerify', {
    ...withAccountId,
    ...withPortalCodes,
  }),
  describeAnchorFace: portal<unknown, { certifyId: string; anchorType: 0 }>(
    '/portal/anchor/api/describeFaceVerify',
    both,
  ),
  describeFace: portal<unknown, { certifyId: string; anchorType: 0 }>(
    '/portal/realNameInfo/api/describeFaceVerify',
    both,
  ),
  applyAsAnchor: portal<unknown, { anchorType: 0 }>('/portal/anchor/api/anchor', both),
}
