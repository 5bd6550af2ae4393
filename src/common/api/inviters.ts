import type { UserInfo } from '../signIn/user'
import { mall, withLoading } from './endpoint'

/** Somebody as those see him whom he has invited. */
export type Inviter = Pick<UserInfo, 'userId' | 'nickname' | 'avatar' | 'phone'>

/** Who has brought the user here. */
export const invitersApi = {
  /** Succeeds when he has an inviter: an `Inviter`, encrypted. */
  queryInviterRelation: mall<string, { user_id: string }>('/api/common/omryuser/queryInviter'),
  /** Finds somebody by his id or phone. */
  queryInviterCandidate: mall<Inviter, { userId: string }>(
    '/api/common/omryuser/queryInviterCandidate',
    withLoading,
  ),
  bindInviterRelation: mall<null, { curr_userId: string; relation_userId: number }>(
    '/api/common/omryuser/bindInviter',
  ),
}
