import type { Encrypted } from '../cipher'
import type { UserInfo } from '../signIn/user'
import { mall, withLoading } from './endpoint'
import { openPaths } from './openPaths'

/** An inviter, as shown to invited users. */
export type Inviter = Pick<UserInfo, 'userId' | 'nickname' | 'avatar' | 'phone'>

/** The user's inviter. */
export const invitersApi = {
  /** Succeeds only when the user has an inviter. */
  queryInviterRelation: mall<Encrypted<Inviter>, { user_id: string }>(
    openPaths.inviters.queryInviterRelation,
  ),
  /** Finds a user by id or phone. */
  queryInviterCandidate: mall<Inviter | null, { userId: string }>(
    openPaths.inviters.queryInviterCandidate,
    withLoading,
  ),
  bindInviterRelation: mall<null, { curr_userId: string; relation_userId: number }>(
    openPaths.inviters.bindInviterRelation,
  ),
}
