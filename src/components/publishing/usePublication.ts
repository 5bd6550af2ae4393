import { shallowReactive } from 'vue'
import { isPlayed, pathOf, toast, useKept, usePage } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import { publishingApi } from '@/common/api/publishing'
import { answerOf, dataOf } from '@/common/reply'
import { useApp } from '@/common/services'
import { storeFile } from '@/common/uploads'
import { tidyVideos, useVideoDrafts, type MadeVideo } from './useVideoDrafts'

/**
 * Brings a film to the storage and into review. Who leaves its page lets it go on; what fails then is found among the
 * drafts. Once the film has arrived it never travels again, however often the answers get lost: the portal knows it by
 * its address, and publishes it once.
 */
export function usePublication(video: () => MadeVideo) {
  const page = usePage()
  const { $store } = useApp()
  const api = useApi(publishingApi)
  const drafts = useVideoDrafts()
  const address = useKept('address', '')
  let sending: AbortController | undefined

  const publication = shallowReactive({
    /** `sent`: the film has arrived, and can no longer be stopped. */
    state: 'sending' as 'sending' | 'sent' | 'published' | 'stopped' | 'failed',
    percent: 0,

    async start() {
      if (['sent', 'published'].includes(publication.state) || sending) return
      const own = (sending = new AbortController())
      publication.state = address.value ? 'sent' : 'sending'
      const isPublished = await publish(video(), own.signal)
      if (own.signal.aborted) return
      sending = undefined
      publication.state = isPublished ? 'published' : 'failed'
      if (isPublished || page.place !== 'leaving') return
      await drafts.saveFile(video())
      void toast('视频发布失败，已存放至个人主页草稿箱')
    },
    /** What has been sent until now is lost. */
    stop() {
      if (publication.state !== 'sending') return
      sending?.abort()
      sending = undefined
      publication.state = 'stopped'
    },
  })
  return publication

  async function publish(made: MadeVideo, signal: AbortSignal) {
    if (!$store.state.pushVideoInfo.compressStatus) {
      $store.setPushVideo()
      void toast('视频资源压缩失败，请重新发布')
      return false
    }
    address.value ||= (await send(made, signal)) ?? ''
    if (!address.value || signal.aborted) return false
    publication.state = 'sent'
    const reply = await answerOf(
      api.saveShortClipDraftInfo({
        videoUrl: address.value,
        introduce: made.introduce,
        clipSize: made.size,
        clipDuration: made.duration,
        coverUrl: made.coverUrl || `${address.value}?vframe/jpg/offset/1`,
      }),
    )
    // A film that the portal does not take has to come anew.
    if (reply && !reply.success) address.value = ''
    if (!reply?.success) return false
    $store.setPushVideo()
    void toast('发布成功')
    void tidyVideos((saved) => saved === made.videoUrl).catch(console.warn)
    return true
  }

  async function send({ videoUrl, videoFrameUrl }: MadeVideo, signal: AbortSignal) {
    const [path, opening] = await Promise.all([pathOf(videoUrl), dataOf(api.getQiNiuToken())])
    if (!path) void toast('视频已不在手机上，请重新选择')
    if (!path || !opening || signal.aborted) return undefined
    const fields = { token: opening.token, ...(isPlayed() && { frame: videoFrameUrl }) }
    const onProgress = (percent: number) => (publication.percent = percent)
    return storeFile(path, fields, { signal, onProgress })
  }
}
