import type { ClipComment } from '../../src/common/api/clipComments'
import type { ClipCounts, ClipEpisode, ShortClip } from '../../src/common/api/clips'
import { timeText } from '../dates'
import type { LiveAccount } from '../records/liveAccounts'
import type { World } from '../records/world'
import { clipsOf } from './clipsOf'
import type { Clip, Comment } from './records'

/** Clips in the format of the responses, for a particular viewer. */

export function countsOf(world: World, clip: Clip, viewer: LiveAccount): ClipCounts {
  const { likesOf, isLikedBy } = clipsOf(world)
  return {
    isFollow: world.liveAccounts.isFollowing(viewer, clip.author),
    isPraise: isLikedBy(clip, viewer),
    giveNum: likesOf(clip),
    commentNum: clip.comments.length,
    shareNum: clip.shares,
    watchNum: clip.watches,
    collectId: clip.series?.id ?? '0',
    ...(clip.series && {
      collectName: clip.series.name,
      collectClipCount: clip.series.episodes.length,
      collectWatchNum: clip.series.episodes.reduce((sum, { watches }) => sum + watches, 0),
    }),
  }
}

export const clipRecord = (world: World, clip: Clip, viewer: LiveAccount): ShortClip => ({
  id: clip.clipId ?? clip.id,
  videoUrl: clip.address,
  coverUrl: clip.cover,
  title: clip.title,
  introduce: clip.text,
  accountId: clip.author.id,
  accountName: clip.author.name,
  accountIco: clip.author.avatar,
  createdTime: timeText(clip.at),
  ...countsOf(world, clip, viewer),
})

export const episodeRecord = ({ likesOf }: ReturnType<typeof clipsOf>, clip: Clip): ClipEpisode => ({
  clipId: clip.clipId ?? clip.id,
  clipAccountId: clip.author.id,
  coverUrl: clip.cover,
  introduce: clip.title || clip.text,
  clipDuration: `00:${String(clip.seconds).padStart(2, '0')}`,
  giveNum: likesOf(clip),
})

export const commentRecord = ({ id, clip, under, author, text, at }: Comment): ClipComment => ({
  id,
  infoId: clip.clipId ?? clip.id,
  parentId: under?.id,
  accountId: author.id,
  accountName: author.name,
  accountAvatar: author.avatar,
  content: text,
  createdTime: timeText(at),
  cnt: under ? undefined : clip.comments.filter((each) => each.under?.id === id).length,
})
