import type { ListPage, PagingByNo } from '../reply'
import { portal } from './endpoint'

type Follow = { accountId: string; followAccountId: string; videoId?: string }

/** Who follows whom among the live accounts. */
export const followsApi = {
  getFollowList: portal<ListPage<unknown>, PagingByNo & { accountId: string }>(
    '/portal/short/AccountInfo/getFollowList',
  ),
  getFollowCount: portal<number | null, { id: string }>('/portal/short/AccountInfo/getFollowCount'),
  getFansList: portal<ListPage<unknown>, PagingByNo & { accountId: string }>(
    '/portal/short/AccountInfo/getFansList',
  ),
  getFansCount: portal<number | null, { id: string }>('/portal/short/AccountInfo/getFansCount'),
  /** Each gives the new state between the two; -1 when it could not be changed. */
  followUser: portal<number, Follow>('/portal/short/AccountInfo/followUser'),
  unFollowUser: portal<number, Follow>('/portal/short/AccountInfo/unFollowUser'),
  unFollowFans: portal<number, Follow>('/portal/short/AccountInfo/unFollowFans'),
}
