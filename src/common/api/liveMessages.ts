import type { ListPage, PagingByNo } from '../reply'
import { portal } from './endpoint'

/** Messages of the live area: notices, and what others did with one's clips. */
export const liveMessagesApi = {
  queryInteractiveMessagePage: portal<ListPage<unknown>, PagingByNo & { accountId: string }>(
    '/portal/short/accMsg/queryInteractiveMessagePage',
  ),
  /** With `isReader` 0, only notices that have not been read. */
  queryMessagePage: portal<ListPage<unknown>, PagingByNo & { accountId: string; isReader?: 0 }>(
    '/portal/short/accMsg/queryMessagePage',
  ),
  updateIsReader: portal<unknown, { id: string }>('/portal/short/accMsg/updateIsReader'),
  /** A `resultCode` of 1 means deleted. */
  deleteById: portal<{ resultCode: number }, { id: string }>('/portal/short/accMsg/deleteById'),
}
