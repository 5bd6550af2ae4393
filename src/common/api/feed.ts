import type { ListPage, PagingByNo } from '../reply'
import { json, post } from './endpoint'

/** A video of the mall's discovery feed. */
export interface MallVideo {
  id: string
  title: string
  frontImage: string
  videoUrl: string
  likeNum: number
  shareNum: number
  hasUserLiked: boolean
  avatar: string
  nickName: string
}

export interface NewsItem {
  id: string
  title: string
  /** The name of the item's zone. */
  zoneName: string
  listImage: string
}

export interface NewsArticle extends NewsItem {
  /** "2026-05-20T16:16:27" */
  createdTime: string
  updatedTime: string | null
  /** HTML. */
  text: string
  /** Shown on the share poster. */
  name: string
  ownerPhoto: string
  ownerName: string
}

export interface ContentZone {
  id: string
  name: string
}

/** The discovery feed. Lists and reactions return their code as a string: "200". */
export const feedApi = {
  listZones: post<ContentZone[] | null, { zoneType: 2 }>('/api/common/zone/list', json),
  pageVideos: post<ListPage<MallVideo>, PagingByNo & { total: number }>('/api/common/video/page', json),
  /** Like `pageVideos`, without an error toast while a video is playing. */
  pageNextVideos: post<ListPage<MallVideo>, PagingByNo & { total: number }>('/api/common/video/page', {
    ...json,
    quiet: true,
  }),
  pageNews: post<ListPage<NewsItem>, PagingByNo & { total: number; zoneId: string | null }>(
    '/api/common/intelligence/page',
    json,
  ),
  getNews: post<NewsArticle | null, { id: string }>('/api/common/intelligence/getIntelligence', json),
  likeVideo: post<null, { videoId: string }>('/api/video/like', json),
  cancelLikeVideo: post<null, { videoId: string }>('/api/video/cancelLike', json),
  shareVideo: post<null, { videoId: string }>('/api/video/share', json),
}
