import type { ListPage, PagingByNo } from '../reply'
import { withAccountId, portal } from './endpoint'

/** 0: he follows the other. 1: he does not. 2: both do. -1: it could not be changed. */
export type FollowState = -1 | 0 | 1 | 2

/** Some servers only tell whether he follows. */
export const followStateOf = (told: FollowState | boolean | undefined): FollowState | undefined =>
  typeof told === 'boolean' ? (told ? 0 : 1) : told

/** Somebody in a list of follows or fans. */
export interface Follow {
  accountId: string
  accountName: string
  accountAvatar: string
  /** "2026-05-20 16:16:27" */
  updateTime: string
  /** Between the list's owner and him. Among fans, 0 is one whom the owner does not follow. */
  isValid: FollowState
}

/** The other one; the clip on which he was met. */
type Followed = { followAccountId: string; videoId?: string }
type Owner = PagingByNo & { accountId: string }

/** What a person's card shows of him. */
export interface AccountFigures {
  followCount: number
  fansCount: number
  praiseTotal: number
}

/** Who follows whom among the live accounts. */
export const followsApi = {
  /** The first is always the user himself, as everywhere here. */
  isFollowStatus: portal<FollowState, Followed>('/portal/short/AccountInfo/isFollowStatus', withAccountId),
  /** Each gives the new state. */
  followUser: portal<FollowState, Followed>('/portal/short/AccountInfo/followUser', withAccountId),
  unFollowUser: portal<FollowState, Followed>('/portal/short/AccountInfo/unFollowUser', withAccountId),
  /** The same from the list of fans, where the states read otherwise. */
  unFollowFans: portal<FollowState, Followed>('/portal/short/AccountInfo/unFollowFans', withAccountId),

  getUserInfo: portal<AccountFigures | null, { id: string }>('/portal/short/AccountInfo/getUserInfoRsp'),
  /** All whom the user follows. */
  listFollowed: portal<ListPage<Follow>>('/portal/accountInfo/getFollowList', withAccountId),
  getFollowList: portal<ListPage<Follow>, Owner>('/portal/short/AccountInfo/getFollowList'),
  getFollowCount: portal<number | null, { id: string }>('/portal/short/AccountInfo/getFollowCount'),
  getFansList: portal<ListPage<Follow>, Owner>('/portal/short/AccountInfo/getFansList'),
  getFansCount: portal<number | null, { id: string }>('/portal/short/AccountInfo/getFansCount'),
}
