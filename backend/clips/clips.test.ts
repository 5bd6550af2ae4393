/*
 * Follows short clips from publishing to deletion, and the counts and messages around them. Clips
 * are published and removed directly through `clipsOf`, while lists, likes and comments go through
 * the app's own API as a shopper. That way the tests see what another user would see of the
 * merchant's clips. Time moves only through `pass`, which is what lets a review finish.
 */
import { expect, it } from 'vitest'
import { clipCommentsApi } from '../../src/common/api/clipComments'
import { clipsApi } from '../../src/common/api/clips'
import { bindApi } from '../../src/common/api/endpoint'
import { dataOf } from '../../src/common/reply'
import { openApp } from '../../tests/openApp'
import { clipsOf } from './clipsOf'

const page = { pageNo: 1, pageSize: 10 }
const file = { address: '/files/uploads/1.mp4', cover: '/1.jpg', seconds: 8, bytes: 9 }

it('lists a clip only between its approval and its deletion', async () => {
  const { services, backend, pass } = await openApp('/pages_login/agree', { as: 'shopper' })
  const api = bindApi(clipsApi, services)
  const clips = clipsOf(backend)
  const merchant = backend.liveAccounts.of(backend.users.byId('1002')!)
  const publish = (text: string, address: string) => clips.publish(merchant, { ...file, text, address })
  const made = publish('菜地里的蜗牛赛跑', '/files/uploads/1.mp4')
  // Publishing the same address again returns the clip already made, even with another text.
  expect(publish('再来一次', '/files/uploads/1.mp4')).toBe(made)
  const refused = publish('加微信看完整版', '/files/uploads/2.mp4')

  const records = (reply: unknown) => (reply as { records: { id: string }[] }).records.map(({ id }) => id)
  // The four places where a clip can appear: the front page, the search, its zone and its author's
  // page.
  const lists = async () => [
    records(await dataOf(api.pageIndexShortClipInfoList(page))),
    records(await dataOf(api.searchClips({ ...page, title: '蜗牛' }))),
    records(await dataOf(api.pageZoneShortClipInfoList({ ...page, zoneId: made.zone?.id ?? '31' }))),
    records(await dataOf(api.pageShortClip({ ...page, accountId: merchant.id, state: 0 }))),
  ]
  // Before approval the clip is known by `id`, and neither the lists nor a direct request may
  // reveal it.
  for (const list of await lists()) expect(list).not.toContain(made.id)
  expect(await dataOf(api.getClipById({ clipId: made.id, clipAccountId: merchant.id }))).toBeNull()

  await pass(30_000)
  // `clipId` is read only after the wait, from the same object that was published. The new clip
  // must also come first in each list.
  for (const list of await lists()) expect(list[0]).toBe(made.clipId)
  expect(refused).toMatchObject({ review: 'refused', reason: expect.stringContaining('联系方式') })
  // Both outcomes notify the author, not just the refusal.
  expect(clips.messages.slice(0, 2).map(({ clip, to }) => [clip, to])).toEqual([
    [made, merchant],
    [refused, merchant],
  ])

  clips.remove(made)
  for (const list of await lists()) expect(list).not.toContain(made.clipId)
})

it('keeps consistent counts of likes and comments, and notifies the author', async () => {
  const { services, backend } = await openApp('/pages_login/agree', { as: 'shopper' })
  const [api, comments] = [bindApi(clipsApi, services), bindApi(clipCommentsApi, services)]
  const clips = clipsOf(backend)
  const merchant = backend.liveAccounts.of(backend.users.byId('1002')!)
  // Only an accepted clip will do, since the requests below need its `clipId`.
  const clip = clips.by(merchant).find(({ review }) => review === 'accepted')!
  const one = { clipId: clip.clipId!, clipAccountId: merchant.id }
  const counts = () => dataOf(api.getCountByClipId(one))
  // The clip may already have likes and comments, so later counts are compared with these.
  const before = (await counts())!
  const messages = clips.messages.length

  const liked = { videoId: one.clipId, clipAccountId: merchant.id }
  // The second like must change nothing: the count rises by one and the author gets one message.
  for (let time = 0; time < 2; time++) await api.praiseReport(liked)
  const about = { infoId: one.clipId, coverUrl: '', videoAccountId: merchant.id, commentName: '源视频' }
  const comment = (await dataOf(
    comments.addComment({ ...about, content: '好看', crumbs: merchant.id }, 'first'),
  ))!
  const reply = { ...about, content: '真的', crumbs: comment.accountId, parentId: comment.id }
  await comments.addComment(reply, 'second')
  // A reply counts as a comment too, hence two more.
  expect(await counts()).toMatchObject({
    isPraise: true,
    giveNum: before.giveNum + 1,
    commentNum: before.commentNum + 2,
  })
  // Authors are not notified of their own replies.
  expect(clips.messages).toHaveLength(messages + 2)
  const { records } = (await dataOf(comments.pageComments({ ...page, infoId: one.clipId })))!
  // The reply is not listed beside its parent but only counted there in `cnt`. Asking with
  // `parentId` returns it.
  expect(records[0]).toMatchObject({ content: '好看', cnt: 1 })
  expect(
    await dataOf(comments.pageComments({ ...page, infoId: one.clipId, parentId: comment.id })),
  ).toMatchObject({ records: [{ content: '真的', parentId: comment.id }], total: 1 })
  // One cancellation is enough after two likes and brings the count back to where it started.
  await api.cancelPraiseReport(liked)
  expect(await counts()).toMatchObject({ isPraise: false, giveNum: before.giveNum })
})
