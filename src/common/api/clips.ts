import type { ListPage, PagingByNo } from '../reply'
import { portal } from './endpoint'

type ClipPage = ListPage<unknown>
type Viewer = { accountId: string }

/** Short videos: feeds, likes, comments. `accountId` is the viewer's live account. */
export const clipsApi = {
  pageIndexShortClipInfoList: portal<ClipPage, PagingByNo & Viewer>(
    '/portal/short/clipInfo/pageIndexShortClipInfoList',
    { timeout: 6000 },
  ),
  pageZoneShortClipInfoList: portal<ClipPage, PagingByNo & Viewer & { zoneId: string }>(
    '/portal/short/clipInfo/pageZoneShortClipInfoList',
    { timeout: 6000 },
  ),
  /** A `showType` of 1 shows the zone's clips one by one, any other in two columns. */
  listClipZone: portal<{ name: string; showType: number }[]>('/portal/short/clipZoneCollect/listClipZone'),
  listClipCollect: portal<unknown[], { collectId: string }>('/portal/short/clipZoneCollect/listClipCollect'),
  sumClipCollectWatchNum: portal<{ collectWatchNum: number }, { collectId: string }>(
    '/portal/short/clipZoneCollect/sumClipCollectWatchNum',
  ),
  getCountByClipId: portal<unknown, Viewer & { clipId: string; clipAccountId: string }>(
    '/portal/short/clipInfo/getCountByClipId',
  ),
  getClipById: portal<unknown, Viewer & { clipId: string; clipAccountId: string }>(
    '/portal/short/clipInfo/getClipById',
  ),
  getClipByDraftId: portal<unknown, Viewer & { clipId: string; clipDraftId: string; clipAccountId: string }>(
    '/portal/short/clipInfo/getClipByDraftId',
  ),

  pageShortClip: portal<ClipPage, PagingByNo & { accountId: string; state: 0 }>(
    '/portal/short/clipInfo/pageShortClip',
  ),
  /** Clips that an account likes. */
  pagePraise: portal<ClipPage, PagingByNo & { accountId: string }>('/portal/short/clipInfo/pagePraise'),
  getPraiseTotal: portal<{ total: number } | null, { accountId: string }>(
    '/portal/short/clipInfo/getPraiseTotal',
  ),
  delClip: portal<unknown, { ids: string[] }>('/portal/short/clipInfo/delClip'),

  praiseReport: portal<unknown, Viewer & { videoId: string; clipAccountId?: string }>(
    '/portal/short/clipReport/praiseReport',
  ),
  cancelPraiseReport: portal<unknown, Viewer & { videoId: string; clipAccountId?: string }>(
    '/portal/short/clipReport/cancelPraiseReport',
  ),
  browseReport: portal<unknown, { id: string; accountId?: string }>('/portal/short/clipReport/browseReport'),
  clipShareDetail: portal<
    unknown,
    {
      clipId: string
      infoTitle: string
      shareUrl: string
      shareAccountId: string
      authorAccountId: string
      shareType: string
      shareToTerminal: 'local'
    }
  >('/portal/short/clipReport/clipShareDetail'),
  saveVideoWatch: portal<unknown, Viewer & { videoId: string; watchTime?: number | string }>(
    '/portal/videoWatchHistory/saveVideoWatch',
  ),

  pageComments: portal<
    ListPage<unknown>,
    PagingByNo & { infoId: string; parentId?: string; id?: string; app?: 'app' }
  >('/portal/short/videocomment/page'),
  addComment: portal<unknown, object>('/portal/short/videocomment/add'),
}
