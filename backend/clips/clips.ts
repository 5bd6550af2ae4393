/*
 * Serves the requests of signed-in viewers who list, open, count and react to clips. The handlers
 * share the store that `clipsOf` returns for the request's world, so a reaction shows in the next
 * list or count. Lists end in `pageOf`, which cuts one page and builds a record for the viewer.
 * Requests for a single clip pass through `shownClip`, which decides whether this viewer may see
 * it, and `react` puts that check before each reaction.
 */
import type { ClipZone, ShortClip } from '../../src/common/api/clips'
import type { AccountFigures } from '../../src/common/api/follows'
import { id, oneOf, optional, text, unused } from '../accepts'
import type { LiveAccount } from '../records/liveAccounts'
import {
  type Call,
  type Middleware,
  form,
  liveAccountOf,
  liveSignedIn,
  ownAccount,
  ok,
  portal,
  recordsPage,
  refuse,
} from '../servers'
import { clipsOf } from './clipsOf'
import type { Clip } from './records'
import { clipRecord, countsOf, episodeRecord } from './views'

/** Clips (short videos): requests of viewers. */

function pageOf(c: Call, clips: Clip[], change = (record: ShortClip): object => record) {
  // Only the clips of the requested page become records, so `clipRecord` and `change` do not run
  // for the rest of the list.
  const { pageNo, pageSize } = form(c)
  const { records, ...page } = recordsPage(clips, pageNo, pageSize)
  const viewer = liveAccountOf(c)
  return ok(c, { ...page, records: records.map((clip) => change(clipRecord(c.var.world, clip, viewer))) })
}

portal.post(
  '/portal/short/clipInfo/pageIndexShortClipInfoList',
  liveSignedIn,
  unused({ accountId: optional(id) }),
  (c) => {
    // A missing or blank title becomes the empty string, which every text includes, so such a
    // search lists all accepted clips.
    const words = form(c).title?.trim() ?? ''
    // Clips published in the app have no title, so their text is searched too.
    return pageOf(
      c,
      clipsOf(c.var.world)
        .accepted()
        .filter(({ title, text }) => `${title} ${text}`.includes(words)),
    )
  },
)
portal.post('/portal/short/clipInfo/pageZoneShortClipInfoList', liveSignedIn, ownAccount('accountId'), (c) =>
  pageOf(
    c,
    clipsOf(c.var.world)
      .accepted()
      .filter(({ zone }) => zone?.id === form(c).zoneId),
  ),
)
// This response carries the number of views as `timesWatched` instead of `watchNum`, so `change`
// renames the field and leaves the others alone.
portal.post('/portal/short/clipInfo/pageShortClip', liveSignedIn, unused({ state: oneOf(0) }), (c) =>
  pageOf(
    c,
    clipsOf(c.var.world)
      .accepted()
      .filter(({ author }) => author.id === form(c).accountId),
    ({ watchNum: timesWatched, ...record }) => ({ ...record, timesWatched }),
  ),
)
// The order is that of `likedBy`, most recently liked first. An unknown account gets an empty
// page, not a refusal.
portal.post('/portal/short/clipInfo/pagePraise', liveSignedIn, (c) => {
  const account = c.var.world.liveAccounts.byId(form(c).accountId)
  return pageOf(c, account ? clipsOf(c.var.world).likedBy(account) : [])
})
/** Returns the total likes of an author's clips. */
const praiseOf = (c: Call, author: LiveAccount | undefined) => {
  // Goes through all clips, including those that are waiting or refused, and compares authors by
  // identity. If the account was not found, no clip matches and the sum is 0.
  const { all, likesOf } = clipsOf(c.var.world)
  return all.reduce((sum, clip) => sum + (clip.author === author ? likesOf(clip) : 0), 0)
}
portal.post('/portal/short/clipInfo/getPraiseTotal', liveSignedIn, (c) =>
  ok(c, { total: praiseOf(c, c.var.world.liveAccounts.byId(form(c).accountId)) }),
)
// Unlike `getPraiseTotal`, which answers 0 for an unknown account, this request is refused.
portal.post('/portal/short/AccountInfo/getUserInfoRsp', liveSignedIn, (c) => {
  const { liveAccounts } = c.var.world
  const account = liveAccounts.byId(form(c).id)
  if (!account) return refuse(c, '账号不存在')
  return ok(c, {
    followCount: liveAccounts.followedBy(account).length,
    fansCount: liveAccounts.fansOf(account).length,
    praiseTotal: praiseOf(c, account),
  } satisfies AccountFigures)
})

/** The author's account. Links may lack it. */
const ofAuthor = unused({ clipAccountId: optional(text) })
const ofClip = unused({ clipAccountId: optional(text), clipDraftId: optional(id) })

/** Returns the clip if the user may see it: only authors see clips that are not approved. */
function shownClip(c: Call, id: unknown) {
  // `byId` accepts either id of a clip, so callers that allow just one kind must check it
  // themselves.
  const clip = clipsOf(c.var.world).byId(id)
  return clip?.review === 'accepted' || clip?.author === liveAccountOf(c) ? clip : undefined
}
// Both endpoints read the id from `clipId`, but each accepts one kind. For a clip with the id
// P60001 and the clipId V60002, `getClipById` answers only to V60002 and `getClipByDraftId` only
// to P60001.
for (const [name, field] of Object.entries({ getClipById: 'clipId', getClipByDraftId: 'id' } as const))
  portal.post(`/portal/short/clipInfo/${name}`, liveSignedIn, ownAccount('accountId'), ofClip, (c) => {
    const clip = shownClip(c, form(c).clipId)
    // An id of the wrong kind, an unknown one and a hidden clip all give a successful response
    // without a clip.
    if (clip?.[field] !== form(c).clipId) return ok(c)
    return ok(c, clip && clipRecord(c.var.world, clip, liveAccountOf(c)))
  })

portal.post(
  '/portal/short/clipInfo/getCountByClipId',
  liveSignedIn,
  ownAccount('accountId'),
  ofAuthor,
  (c) => {
    const clip = shownClip(c, form(c).clipId)
    return ok(c, clip && countsOf(c.var.world, clip, liveAccountOf(c)))
  },
)

portal.post('/portal/short/clipZoneCollect/listClipZone', liveSignedIn, (c) =>
  ok(
    c,
    clipsOf(c.var.world).zones.map(({ id, name, showType }): ClipZone => ({ id, name, showType })),
  ),
)

/**
 * An unknown series counts as one without episodes: the list is then empty and the sum of views 0.
 */
const episodesOf = (c: Call) =>
  clipsOf(c.var.world).series.find(({ id }) => id === form(c).collectId)?.episodes ?? []
portal.post('/portal/short/clipZoneCollect/listClipCollect', liveSignedIn, (c) =>
  ok(
    c,
    episodesOf(c).map((clip) => episodeRecord(clipsOf(c.var.world), clip)),
  ),
)
portal.post('/portal/short/clipZoneCollect/sumClipCollectWatchNum', liveSignedIn, (c) =>
  ok(c, { collectWatchNum: episodesOf(c).reduce((sum, { watches }) => sum + watches, 0) }),
)

/** Registers an endpoint for a reaction to a clip. */
function react(path: string, idField: string, fields: Middleware, act: (c: Call, clip: Clip) => void) {
  // The request that identifies its clip by `clipId` names the user's account `shareAccountId`;
  // the others use `accountId`. A new reaction with the field `clipId` would get the same
  // treatment.
  const account = idField === 'clipId' ? 'shareAccountId' : 'accountId'
  portal.post(path, liveSignedIn, ownAccount(account), fields, (c) => {
    const clip = shownClip(c, form(c)[idField])
    // Runs before `act`, so that reactions can rely on a clip the user may see.
    if (!clip) return refuse(c, '该视频已删除或者下架')
    act(c, clip)
    return ok(c)
  })
}
react('/portal/short/clipReport/praiseReport', 'videoId', ofAuthor, (c, clip) =>
  clipsOf(c.var.world).like(clip, liveAccountOf(c)),
)
react('/portal/short/clipReport/cancelPraiseReport', 'videoId', ofAuthor, (c, clip) =>
  clipsOf(c.var.world).unlike(clip, liveAccountOf(c)),
)
// Each report adds a view, even repeated ones from the same account. Likes differ: the store
// ignores a second like.
react('/portal/short/clipReport/browseReport', 'id', unused({}), (_, clip) => void clip.watches++)
const shareFields = unused({
  infoTitle: text,
  shareUrl: text,
  authorAccountId: id,
  shareType: text,
  shareToTerminal: oneOf('local'),
})
react('/portal/short/clipReport/clipShareDetail', 'clipId', shareFields, (_, clip) => void clip.shares++)
// Moves the clip to the front of the user's watch history. It leaves `watches` alone, which
// `browseReport` counts.
react(
  '/portal/videoWatchHistory/saveVideoWatch',
  'videoId',
  unused({ watchTime: optional(text) }),
  (c, clip) => clipsOf(c.var.world).watch(clip, liveAccountOf(c)),
)
