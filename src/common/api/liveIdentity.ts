import { currentUser, type LiveAccount } from '../signIn/user'
import type { PayoutCard } from './bankCards'
import { portal, portalOnce, portalWithCodes, withAccountId } from './endpoint'

/** The bank card that receives a live account's income. */
export interface LiveBankCard extends PayoutCard {
  id: string
}

/** Sends the user's live account id and mall user id. */
const withUserIds = {
  userFields: ({ accountId }: LiveAccount) => ({
    accountId,
    vrelUserId: currentUser()?.userId,
  }),
}
const lookup = { method: 'GET', ...withUserIds }

type Certificate = { certifyId: string } | null

/** Identity, bank card and payment password of a live account's owner. */
export const liveIdentityApi = {
  /** Has no data when the user has not been verified. */
  getRealName: portalWithCodes<{ realName: string } | null>('/portal/realNameInfo/local', {
    method: 'GET',
    ...withAccountId,
  }),
  getIdentity: portal<{ realName: string; idCardNo: string } | null>(
    '/portal/realNameInfo/local/user/info',
    withAccountId,
  ),
  /** With both requests, code 8011 means that no card is bound. */
  getBoundCard: portalWithCodes<LiveBankCard | null>('/portal/realNameInfo/bank', lookup),
  getBankCard: portalWithCodes<LiveBankCard | null>('/portal/realNameInfo/local/bank', withAccountId),
  saveBankCard: portal<unknown, LiveBankCard>('/portal/realNameInfo/api/updateRealNameInfo', withAccountId),

  /** `payPassword` only shows whether a password is set. */
  getPasswordState: portal<{ payPassword?: string } | null>(
    '/portal/realNameInfo/local/user/realNameOrPaypassword',
    withAccountId,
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

  /**
   * Verification as an anchor, or of the real name only. Each flow looks up an existing record first, then checks the
   * face.
   */
  getAnchorInfo: portalWithCodes<unknown, { anchorType: 0 }>('/portal/anchor/info', lookup),
  getRealNameInfo: portalWithCodes<unknown, { anchorType: 0 }>('/portal/realNameInfo', lookup),
  /** Sends the phone's meta information. Code 8100 means that the user has already been verified. */
  initFaceVerify: portalWithCodes<Certificate, object>('/portal/anchor/api/initFaceVerify', withAccountId),
  describeAnchorFace: portal<unknown, { certifyId: string; anchorType: 0 }>(
    '/portal/anchor/api/describeFaceVerify',
    withUserIds,
  ),
  describeFace: portal<unknown, { certifyId: string; anchorType: 0 }>(
    '/portal/realNameInfo/api/describeFaceVerify',
    withUserIds,
  ),
  applyAsAnchor: portal<unknown, { anchorType: 0 }>('/portal/anchor/api/anchor', withUserIds),
}
