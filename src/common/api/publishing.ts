import type { ListPage, PagingByNo } from '../reply'
import type { ShortClip } from './clips'
import { portal, portalWithCodes, withAccountId } from './endpoint'

/** A clip uploaded by the user, including unpublished ones. */
export interface PublishedClip extends Pick<
  ShortClip,
  'id' | 'accountId' | 'coverUrl' | 'videoUrl' | 'introduce'
> {
  /** 0 in review, 1 published, 2 refused. Servers may have other states, in which the clip is not public. */
  status: number
  /** Number of views. */
  viedoCnt: number
}

/** Publishing of short videos. */
export const publishingApi = {
  /** Returns the upload token for the object storage. */
  getQiNiuToken: portal<{ token: string } | null>('/portal/short/common/file/getQiNiuToken'),
  /** Only code 200 means that the video was accepted. */
  saveShortClipDraftInfo: portalWithCodes<
    unknown,
    {
      videoUrl: string
      introduce: string
      clipSize: number
      clipDuration: number
      coverUrl: string
    }
  >('/portal/short/clipDraftInfo/saveShortClipDraftInfo'),
  searchShortClipPage: portal<ListPage<PublishedClip>, PagingByNo>(
    '/portal/short/clipDraftInfo/searchShortClipPage',
    withAccountId,
  ),
  delClip: portal<unknown, { ids: string[] }>('/portal/short/clipInfo/delClip'),
}
