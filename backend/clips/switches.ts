import type { World } from '../records/world'
import { addSwitches } from '../switches/page'
import { clipsOf } from './clipsOf'
import type { Clip, Clips } from './records'

/** Switches for reviews and comments of recently published clips. */

const withLatest =
  (which: (clip: Clip) => boolean, none: string, run: (clips: Clips, clip: Clip, value: string) => void) =>
  (world: World, value: string) => {
    const clips = clipsOf(world)
    // Clips of users come before the seeds.
    const clip = clips.all.find((each) => each.author.user && which(each))
    if (!clip) return none
    run(clips, clip, value)
    return `${clip.author.name}：${clip.title || clip.text}`
  }
const isWaiting = ({ review }: Clip) => review === 'waiting'
const isAccepted = ({ review }: Clip) => review === 'accepted'

addSwitches('短视频', [
  {
    label: '通过最新的短视频',
    run: withLatest(isWaiting, '没有审核中的短视频', ({ accept }, clip) => accept(clip)),
  },
  {
    label: '拒绝最新的短视频',
    ask: '原因',
    run: withLatest(isWaiting, '没有审核中的短视频', ({ refuse }, clip, reason) =>
      refuse(clip, reason || '视频画面模糊，请重新拍摄'),
    ),
  },
  {
    label: '评论最新的短视频',
    ask: '评论',
    run: (world, text) =>
      withLatest(isAccepted, '没有已发布的短视频', ({ comment }, clip) => {
        const author = world.liveAccounts.all.find(({ user }) => !user)!
        comment({ clip, author, text: text || '拍得真好，再来一条！' })
      })(world, text),
  },
])
