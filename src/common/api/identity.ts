import type { Encrypted } from '../cipher'
import type { UserInfo } from '../signIn/user'
import { json, mall, post } from './endpoint'

export interface VerifiedIdentity {
  realName: string
  cardId: string
  cardFrontImageUrl: string | null
  cardBackImageUrl: string | null
}

/** Who a user is, by his papers and his face. */
export const identityApi = {
  /** Code 200: verified; the text "0": not yet. */
  realNameStatus: mall<null, { id: UserInfo['userId'] }>('/api/omryuser/realNameStatus', json),
  verifiedIdentity: mall<Encrypted<VerifiedIdentity>, { id: UserInfo['userId'] }>(
    '/api/faceAuthentication-info',
    json,
  ),
  /** Allows a check of the face; gives its id. */
  initFaceVerify: post<string, Record<string, unknown>>('/api/initFaceVerify', json),
  describeFaceVerify: post<null, { certifyId: string; userId: UserInfo['userId'] }>(
    '/api/describeFaceVerify',
    json,
  ),
}
