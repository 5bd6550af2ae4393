import type { ListPage, PagingByNo } from '../reply'
import { portal } from './endpoint'

/** Publishing of short videos. */
export const publishingApi = {
  /** The token for uploads to the object storage. */
  getQiNiuToken: portal<{ token: string }>('/portal/short/common/file/getQiNiuToken'),
  saveShortClipDraftInfo: portal<
    unknown,
    {
      videoUrl: string
      introduce: string
      clipSize: number
      clipDuration: number
      coverUrl: string
    }
  >('/portal/short/clipDraftInfo/saveShortClipDraftInfo'),
  searchShortClipPage: portal<ListPage<unknown>, PagingByNo & { accountId: string }>(
    '/portal/short/clipDraftInfo/searchShortClipPage',
  ),
}
