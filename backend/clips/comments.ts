/*
 * Lists the comments of a clip and adds new ones. Threads have two levels: a reply always hangs
 * under a top-level comment, even if it answers another reply. Both requests turn stored comments
 * into responses with `commentRecord`.
 */
import type { ClipCommentRequest } from '../../src/common/api/clipComments'
import { accepts, id, oneOf, optional, text, unused } from '../accepts'
import {
  form,
  liveAccountOf,
  liveSignedIn,
  ownAccount,
  ok,
  once,
  portal,
  recordsPage,
  refuse,
} from '../servers'
import { clipsOf } from './clipsOf'
import { commentRecord } from './views'

/** Comments on clips. */

portal.post('/portal/short/videocomment/page', liveSignedIn, unused({ app: optional(oneOf('app')) }), (c) => {
  const { infoId, parentId, id, pageNo, pageSize } = form(c)
  // An unknown clip gives an empty page. Below, an empty or missing `parentId` selects the
  // top-level comments, whose `under` is undefined.
  const all = clipsOf(c.var.world).byId(infoId)?.comments ?? []
  // A request with an id may ask for a reply too.
  const found = all.filter((each) => (id ? each.id === id : each.under?.id === (parentId || undefined)))
  const { records, ...page } = recordsPage(found, pageNo, pageSize)
  return ok(c, { ...page, records: records.map(commentRecord) })
})

const commentFields = accepts<
  ClipCommentRequest & Record<'accountId' | 'accountName' | 'accountAvatar', string>
>({
  content: text,
  text: optional(text),
  placeholderUserName: optional(text),
  infoId: id,
  parentId: optional(id),
  commentName: text,
  coverUrl: text,
  crumbs: id,
  videoAccountId: id,
  accountId: id,
  accountName: text,
  accountAvatar: text,
})
portal.post(
  '/portal/short/videocomment/add',
  liveSignedIn,
  ownAccount('accountId'),
  commentFields,
  once,
  (c) => {
    const { content = '', infoId, parentId, crumbs } = form<ClipCommentRequest>(c)
    const clips = clipsOf(c.var.world)
    const clip = clips.byId(infoId)
    if (!clip) return refuse(c, '该视频已删除或者下架')
    // Trimming comes first, so that outer spaces don't use up the 400 characters and a blank
    // comment is refused.
    const text = content.trim().slice(0, 400)
    if (!text) return refuse(c, '请输入评论内容')
    const under = clip.comments.find(({ id }) => id === parentId)
    if (parentId && !under) return refuse(c, '该评论已删除')
    // For a reply, the account in `crumbs` is notified, or else the author of the comment.
    // Otherwise this is undefined, and the store notifies the clip's author.
    const answered = under && (c.var.world.liveAccounts.byId(crumbs) ?? under.author)
    // If C3 is a reply under C1, an answer to C3 is stored under C1 too.
    const made = clips.comment(
      { clip, under: under?.under ?? under, author: liveAccountOf(c), text },
      answered,
    )
    return ok(c, commentRecord(made))
  },
)
