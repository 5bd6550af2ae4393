import type { Encrypted } from '../cipher'
import type { UserInfo } from '../signIn/user'
import { mall, withLoading } from './endpoint'

/** Somebody as those see him whom he has invited. */
export type Inviter = Pick<UserInfo, 'userId' | 'nickname' | 'avatar' | 'phone'>

/** Who has brought the user here. */
export const invitersApi = {
  /** Succeeds when the user has an inviter. */
  queryInviterRelation: mall<Encrypted<Inviter>, { user_id: string }>('/api/common/omryuser/queryInviter'),
  /** Finds somebody by his id or phone. */
  queryInviterCandidate: mall<Inviter, { userId: string }>(
    '/api/common/omryuser/queryInviterCandidate',
    withLoading,
  ),
  bindInviterRelation: mall<null, { curr_userId: string; relation_userId: number }>(
    '/api/common/omryuser/bindInviter',
  ),
}
