import type { Encrypted } from '../cipher'
import type { UserInfo } from '../signIn/user'
import { json, mall, post } from './endpoint'
import { openPaths } from './openPaths'

export interface VerifiedIdentity {
  realName: string
  cardId: string
  cardFrontImageUrl: string | null
  cardBackImageUrl: string | null
}

/** Identity verification with ID card and face. */
export const identityApi = {
  /** Code 200 means verified, the string "0" not verified yet. The number 0 is a failure like any other. */
  realNameStatus: mall<null, { id: UserInfo['userId'] }>(openPaths.account.realNameStatus, json),
  verifiedIdentity: mall<Encrypted<VerifiedIdentity>, { id: UserInfo['userId'] }>(
    '/api/faceAuthentication-info',
    json,
  ),
  /** Starts a face verification and returns its id. */
  initFaceVerify: post<string, Record<string, unknown>>('/api/initFaceVerify', json),
  describeFaceVerify: post<null, { certifyId: string; userId: UserInfo['userId'] }>(
    '/api/describeFaceVerify',
    json,
  ),
}
