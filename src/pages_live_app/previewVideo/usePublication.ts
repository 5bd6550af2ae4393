import { shallowReactive } from 'vue'
import { isSimulated, pathOf, toast, usePage } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import { publishingApi } from '@/common/api/publishing'
import { eventBus } from '@/common/eventBus'
import { dataOf, isLoginExpired } from '@/common/reply'
import { useApp } from '@/common/services'
import { currentUser } from '@/common/signIn/user'
import { storeFile } from '@/common/uploads'
import { useVideoDrafts, type MadeVideo } from '@/components/publishing/useVideoDrafts'

declare module '@/common/eventBus' {
  interface AppEvents {
    /** A short video has gone into review, perhaps while its maker was on another page. */
    videoPublished: void
  }
}

export type Publication = ReturnType<typeof createPublication>

/** Videos on their way, by their id: who comes back to one finds it as far as it has got. */
const running = new Map<string, Publication>()

/**
 * Brings a video to the storage and into review. Until it has been published it lies among the drafts, and goes on when
 * its page closes, though never in another person's name. Once it has arrived it never travels again, however often the
 * answers get lost: the portal knows it by its address, and publishes it once.
 */
export function usePublication(video: MadeVideo) {
  const known = running.get(video.id)
  const publication = known ?? createPublication(video)
  publication.page = usePage()
  // Other words may still go with it.
  publication.video = { ...video, address: publication.video.address }
  return publication
}

function createPublication(made: MadeVideo) {
  const { $store } = useApp()
  const api = useApi(publishingApi)
  const drafts = useVideoDrafts()
  let sending: AbortController | undefined
  const maker = currentUser()?.userId
  /** Who has signed out finds it among his drafts when he returns. */
  const isMakerHere = () => currentUser()?.userId === maker
  /** How often the portal has refused the video that the storage has. */
  let refusals = 0

  const publication = shallowReactive({
    video: { ...made, address: made.address ?? drafts.find(made.id)?.address },
    /** Who sees how it goes. */
    page: usePage(),
    /** `sent`: the video has arrived, and can no longer be stopped. */
    state: 'sending' as 'sending' | 'sent' | 'published' | 'stopped' | 'failed',
    percent: 0,

    async start() {
      if (running.has(made.id) || publication.state === 'published') return
      running.set(made.id, publication)
      const own = (sending = new AbortController())
      publication.state = 'sending'
      const isKept = await keep()
      const isPublished = await publish(own.signal)
      if (own.signal.aborted) return
      running.delete(made.id)
      publication.state = isPublished ? 'published' : 'failed'
      if (!isPublished && isMakerHere() && publication.page.place === 'leaving')
        void toast(isKept ? '视频还没有发布成功，可以在草稿箱里继续发布' : '视频发布失败')
    },
    /** What has been sent until now is lost. */
    stop() {
      if (publication.state !== 'sending') return
      sending?.abort()
      running.delete(made.id)
      publication.state = 'stopped'
    },
    /** Nobody wants it any more. A draft of its maker stays. */
    async drop() {
      const draft = drafts.find(made.id)
      if (draft?.untilPublished) await drafts.deleteDraft([made.id])
    },
  })
  return publication

  /** It is a draft of its maker's if it has been one before. */
  async function keep() {
    const draft = drafts.find(made.id)
    const untilPublished = !draft || draft.untilPublished
    const saved = await drafts.saveFile({ ...publication.video, untilPublished }).catch(console.warn)
    return Boolean(saved)
  }

  async function publish(signal: AbortSignal) {
    if (!$store.state.pushVideoInfo.compressStatus) {
      $store.setPushVideo()
      void toast('视频资源压缩失败，请重新发布')
      return false
    }
    const address = publication.video.address ?? (await send(signal))
    if (!address || signal.aborted) return false
    publication.state = 'sent'
    publication.video = { ...publication.video, address }
    await keep()
    if (!isMakerHere()) return false

    const { introduce, size, duration, coverUrl } = publication.video
    const reply = await api.saveShortClipDraftInfo({
      videoUrl: address,
      introduce,
      clipSize: size,
      clipDuration: duration,
      coverUrl: coverUrl || `${address}?vframe/jpg/offset/1`,
    })
    const isPublished = reply?.success && String(reply.code) === '200'
    if (reply?.success && !isPublished) void toast('发布失败，请稍后再试')
    // A video that is refused again may have got lost in the storage: it comes anew.
    const isLost = reply && !isPublished && !isLoginExpired(reply.code) && ++refusals % 2 === 0
    if (isPublished || isLost) {
      publication.video = { ...publication.video, address: undefined }
      await keep()
    }
    if (!isPublished) return false
    await publication.drop()
    $store.setPushVideo()
    eventBus.emit('videoPublished')
    void toast('发布成功')
    return true
  }

  async function send(signal: AbortSignal) {
    const { videoUrl, videoFrameUrl } = publication.video
    const [path, opening] = await Promise.all([pathOf(videoUrl), dataOf(api.getQiNiuToken())])
    if (!path) void toast('视频已不在手机上，请重新选择')
    if (!path || !opening || signal.aborted) return undefined
    const fields = { token: opening.token, ...(isSimulated() && { frame: videoFrameUrl }) }
    const onProgress = (percent: number) => (publication.percent = percent)
    return storeFile(path, fields, { signal, onProgress })
  }
}
