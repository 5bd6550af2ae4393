import type { ListPage, PagingByNo } from '../reply'
import { withAccountId, portal } from './endpoint'

/** 0 following, 1 not following, 2 mutual, -1 the change failed. */
export type FollowState = -1 | 0 | 1 | 2

/** The state as sent: some servers only return whether the user follows the account. */
type SentState = FollowState | boolean

/** Normalises the state. */
export function followStateOf(state: SentState | null | undefined): FollowState | undefined {
  if (typeof state === 'boolean') return state ? 0 : 1
  return state === null || state === undefined ? undefined : (Number(state) as FollowState)
}

/** An account in a list of follows or fans. */
export interface Follow {
  accountId: string
  accountName: string
  accountAvatar: string
  /** "2026-05-20 16:16:27" */
  updateTime: string
  /**
   * The relation between the list's owner and this account. In lists of fans, 0 means that the owner does not follow
   * back.
   */
  isValid: FollowState
}

/** The other account, and the clip where the user found it. */
type Followed = { followAccountId: string; videoId?: string }
type Owner = PagingByNo & { accountId: string }

/** The figures on an account's card. */
export interface AccountFigures {
  followCount: number
  fansCount: number
  praiseTotal: number
}

/** Follows between live accounts. */
export const followsApi = {
  /** Whether the user follows the other account. */
  isFollowStatus: portal<SentState, Followed>('/portal/short/AccountInfo/isFollowStatus', withAccountId),
  /** `followUser` and `unFollowUser` return the new state. */
  followUser: portal<SentState, Followed>('/portal/short/AccountInfo/followUser', withAccountId),
  unFollowUser: portal<SentState, Followed>('/portal/short/AccountInfo/unFollowUser', withAccountId),
  /** Like `unFollowUser`, for the list of fans, where the states have other meanings. */
  unFollowFans: portal<SentState, Followed>('/portal/short/AccountInfo/unFollowFans', withAccountId),

  getUserInfo: portal<AccountFigures | null, { id: string }>('/portal/short/AccountInfo/getUserInfoRsp'),
  /** All accounts followed by the user. */
  listFollowed: portal<ListPage<Follow>>('/portal/accountInfo/getFollowList', withAccountId),
  getFollowList: portal<ListPage<Follow>, Owner>('/portal/short/AccountInfo/getFollowList'),
  getFollowCount: portal<number | null, { id: string }>('/portal/short/AccountInfo/getFollowCount'),
  getFansList: portal<ListPage<Follow>, Owner>('/portal/short/AccountInfo/getFansList'),
  getFansCount: portal<number | null, { id: string }>('/portal/short/AccountInfo/getFansCount'),
}
