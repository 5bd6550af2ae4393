import type { MallVideo, NewsArticle, NewsItem } from '../../src/common/api/feed'
import { oneOf, unused, whole } from '../accepts'
import { timeText } from '../dates'
import type { Article, FeedVideo } from '../records/catalogue/feed'
import { type Call, form, json, mall, ok, okText, recordsPage, refuse, signedIn, userOf } from '../servers'

/** The discovery feed: videos, and news by zone. */

const video =
  (c: Call) =>
  (each: FeedVideo): MallVideo => ({
    id: each.id,
    title: each.title,
    frontImage: each.cover,
    videoUrl: each.url,
    likeNum: each.likes,
    shareNum: each.shares,
    hasUserLiked: c.var.world.feed.likes(userOf(c)?.userId, each),
    avatar: each.avatar,
    nickName: each.author,
  })

mall.post('/api/common/video/page', json, unused({ total: whole }), (c) => {
  const { pageNo, pageSize } = form(c)
  return okText(c, recordsPage(c.var.world.feed.videos.map(video(c)), pageNo, pageSize))
})

const react = (path: string, change: (c: Call, video: FeedVideo) => void) =>
  mall.post(path, json, signedIn, (c) => {
    const found = c.var.world.feed.videos.find(({ id }) => id === String(form(c).videoId))
    if (!found) return refuse(c, '视频不存在')
    change(c, found)
    return okText(c)
  })
react('/api/video/like', (c, video) => c.var.world.feed.like(c.var.user.userId, video))
react('/api/video/cancelLike', (c, video) => c.var.world.feed.unlike(c.var.user.userId, video))
react('/api/video/share', (_, video) => void video.shares++)

mall.post('/api/common/zone/list', json, unused({ zoneType: oneOf(2) }), (c) =>
  okText(c, c.var.world.feed.zones),
)

const item = (c: Call, { id, title, image, zoneId }: Article): NewsItem => ({
  id,
  title,
  zoneName: c.var.world.feed.zones.find((zone) => zone.id === zoneId)?.name ?? '',
  listImage: image,
})

mall.post('/api/common/intelligence/page', json, unused({ total: whole }), (c) => {
  const { pageNo, pageSize, zoneId } = form(c)
  const found = c.var.world.feed.articles.filter((each) => !zoneId || each.zoneId === String(zoneId))
  return okText(
    c,
    recordsPage(
      found.map((each) => item(c, each)),
      pageNo,
      pageSize,
    ),
  )
})

mall.post('/api/common/intelligence/getIntelligence', json, (c) => {
  const found = c.var.world.feed.articles.find(({ id }) => id === String(form(c).id))
  if (!found) return refuse(c, '资讯不存在')
  return ok(c, {
    ...item(c, found),
    createdTime: timeText(found.at).replace(' ', 'T'),
    updatedTime: null,
    text: found.text,
    name: '农优资讯 · 聚集着你最关心的内容',
    ownerPhoto: found.avatar,
    ownerName: found.author,
  } satisfies NewsArticle)
})
