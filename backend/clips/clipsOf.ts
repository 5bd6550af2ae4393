import { day } from '../dates'
import { recordsOf } from '../records/recordsOf'
import { createClips, type Clips } from './records'
import { seedClips } from './seeds'

/** Contact details, which could be used to trade outside the mall. */
const forbidden = /微信|加[vV]|QQ|1[3-9]\d{9}/

/** Simulates the review of published clips. */
function reviewClips(clips: Clips, now: number) {
  for (const clip of clips.all) {
    if (clip.review !== 'waiting' || now < clip.reviewedAt) continue
    if (forbidden.test(clip.text)) clips.refuse(clip, '视频介绍中含有联系方式，请修改后重新发布', now)
    else clips.accept(clip, now)
  }
}

/** The clips of a world. */
export const clipsOf = recordsOf((world) => {
  const clips = createClips()
  seedClips(world, clips)
  // Users have already read their older messages.
  for (const message of clips.messages) message.isRead = message.at < Date.now() - 2 * day
  return clips
}, reviewClips)
