/*
 * Lets authors publish, list and delete their clips, and shows or clears a user's watch history.
 * Publishing takes two steps that meet in the world's `uploads`: the first request reserves an
 * empty file, and the later one looks up the file by the end of the video's address. A new clip
 * then waits for its review in the store.
 */
import type { PublishedClip, publishingApi } from '../../src/common/api/publishing'
import { timeText } from '../dates'
import { form, liveAccountOf, liveSignedIn, ownAccount, ok, portal, recordsPage, refuse } from '../servers'
import { clipsOf } from './clipsOf'
import type { Clip } from './records'

/** Clips: requests of their authors. */

const states: Record<Clip['review'], PublishedClip['status']> = { waiting: 0, accepted: 1, refused: 2 }

/** Reserves a place for one upload, which this token identifies. */
portal.post('/portal/short/common/file/getQiNiuToken', liveSignedIn, (c) => {
  const token = crypto.randomUUID()
  // The key is a second random id, while the token is kept as the name of the empty file.
  c.var.world.uploads.set(crypto.randomUUID(), new File([], token))
  return ok(c, { token })
})

type Publication = Parameters<ReturnType<typeof publishingApi.saveShortClipDraftInfo>>[0]
/**
 * About 5 KB more than 500 MB, counted in units of 1024.
 */
const maxBytes = 500.005 * 1024 * 1024

portal.post('/portal/short/clipDraftInfo/saveShortClipDraftInfo', liveSignedIn, (c) => {
  const { videoUrl = '', introduce = '', coverUrl = '', clipSize, clipDuration } = form<Publication>(c)
  const video = c.var.world.uploads.get(videoUrl.split('/').at(-1)!)
  // The size is 0 as long as a place is only reserved, so this refuses both unknown and empty
  // uploads.
  if (!video?.size) return refuse(c, '视频不存在，请重新上传')
  if (video.size > maxBytes) return refuse(c, '视频不能大于500M')
  if (!introduce || introduce.length > 500) return refuse(c, '请添加视频文案')
  // The store returns the existing clip if this author has already published the same address, so
  // repeating the request makes no duplicate.
  clipsOf(c.var.world).publish(liveAccountOf(c), {
    text: introduce,
    address: videoUrl,
    cover: coverUrl,
    seconds: Number(clipDuration) || 0,
    bytes: Number(clipSize) || video.size,
  })
  return ok(c)
})

portal.post('/portal/short/clipDraftInfo/searchShortClipPage', liveSignedIn, ownAccount('accountId'), (c) => {
  const { pageNo, pageSize } = form(c)
  // Includes clips that are waiting or refused, which is why each row has a status.
  const own = clipsOf(c.var.world).by(liveAccountOf(c))
  const rows = own.map((clip): PublishedClip => ({
    id: clip.id,
    accountId: clip.author.id,
    coverUrl: clip.cover,
    videoUrl: clip.address,
    introduce: [clip.title, clip.text].filter(Boolean).join('，'),
    status: states[clip.review],
    viedoCnt: clip.watches,
  }))
  return ok(c, recordsPage(rows, pageNo, pageSize))
})

portal.post('/portal/short/clipInfo/delClip', liveSignedIn, (c) => {
  const { ids = [] } = form<{ ids: string[] }>(c)
  const clips = clipsOf(c.var.world)
  // Compares only the author's id, not `clipId`. Ids without a clip are ignored.
  const found = clips.all.filter(({ id }) => ids.includes(id))
  // Checked before anything is removed: one clip of somebody else stops the whole request.
  if (found.some(({ author }) => author !== liveAccountOf(c))) return refuse(c, '只能删除自己的视频')
  for (const clip of found) clips.remove(clip)
  return ok(c)
})

/** The user's watch history in the player. */
portal.post(
  '/portal/shortVideoWatchHistory/pageVideoWatch',
  liveSignedIn,
  ownAccount('accountId', 'userId'),
  (c) => {
    const { pageNo, pageSize } = form(c)
    const { watchedBy, likesOf } = clipsOf(c.var.world)
    // Clips deleted since they were watched are left out by `watchedBy`.
    const rows = watchedBy(liveAccountOf(c)).map(({ clip, at }) => ({
      id: clip.clipId ?? clip.id,
      accountId: clip.author.id,
      coverUrl: clip.cover,
      giveNum: likesOf(clip),
      watchTime: timeText(at),
    }))
    return ok(c, recordsPage(rows, pageNo, pageSize))
  },
)
portal.post('/portal/shortVideoWatchHistory/delWatchHistory', liveSignedIn, ownAccount('accountId'), (c) => {
  clipsOf(c.var.world).forgetWatched(liveAccountOf(c))
  return ok(c)
})
