import { shallowReactive } from 'vue'
import { isSimulated, pathOf, toast, usePage } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import { publishingApi } from '@/common/api/publishing'
import { eventBus } from '@/common/eventBus'
import { dataOf, isLoginExpired } from '@/common/reply'
import { useApp } from '@/common/services'
import { currentUser } from '@/common/signIn/user'
import { storeFile } from '@/common/uploads'
import {
  removeVideos,
  submittedVideos,
  useVideoDrafts,
  type UnpublishedVideo,
} from '@/components/publishing/useVideoDrafts'

declare module '@/common/eventBus' {
  interface AppEvents {
    /** Emitted when a short video was submitted for review, possibly after its user has left the page. */
    videoPublished: void
  }
}

export type Publication = ReturnType<typeof createPublication>

/** Running uploads by video id, so that a reopened page shows the current progress. */
const running = new Map<string, Publication>()

/**
 * Uploads a video and submits it for review. It is saved as a draft until then. The upload continues after its page has
 * closed, but never under another account. An uploaded video is not uploaded again after a lost response: the portal
 * identifies it by its URL and publishes it once.
 */
export function usePublication(video: UnpublishedVideo) {
  const existing = running.get(video.id)
  const publication = existing ?? createPublication(video)
  publication.page = usePage()
  // The description can still change during the upload.
  publication.video = { ...video, address: publication.video.address }
  return publication
}

function createPublication(made: UnpublishedVideo) {
  const { $store } = useApp()
  const api = useApi(publishingApi)
  const drafts = useVideoDrafts()
  let sending: AbortController | undefined
  const ownerId = currentUser()?.userId
  /** After a sign-out, the video remains in its user's drafts. */
  const isOwnerSignedIn = () => currentUser()?.userId === ownerId
  /** How often the portal has refused the uploaded video. */
  let refusals = 0

  const publication = shallowReactive({
    video: { ...made, address: made.address ?? drafts.find(made.id)?.address },
    /** The page that shows the progress. */
    page: usePage(),
    /** `sent`: the upload is complete and can no longer be cancelled. */
    state: 'sending' as 'sending' | 'sent' | 'published' | 'stopped' | 'failed',
    percent: 0,

    async start() {
      if (publication.state === 'published') return
      // The page was opened again, perhaps with another description.
      if (running.has(made.id)) return void (await saveDraft())
      running.set(made.id, publication)
      const controller = (sending = new AbortController())
      publication.state = 'sending'
      const isSaved = await saveDraft()
      // The user can delete the draft while the video uploads.
      const unsubscribe = eventBus.on('videoDraftsChanged', () => {
        if (isSaved && !drafts.find(made.id)) publication.stop()
      })
      const isPublished = await publish(controller.signal)
      unsubscribe()
      submittedVideos.delete(made.id)
      if (controller.signal.aborted) return
      running.delete(made.id)
      publication.state = isPublished ? 'published' : 'failed'
      if (!isPublished && isOwnerSignedIn() && publication.page.place === 'leaving')
        void toast(isSaved ? '视频还没有发布成功，可以在草稿箱里继续发布' : '视频发布失败')
    },
    /** Cancels the upload and discards its progress. */
    stop() {
      if (publication.state !== 'sending') return
      sending?.abort()
      running.delete(made.id)
      publication.state = 'stopped'
    },
    /** Deletes the automatic draft and its video. A draft that the user saved is kept. */
    async deleteDraft() {
      const draft = drafts.find(made.id)
      if (draft?.untilPublished) await drafts.deleteDraft([made.id])
      // There is no draft if the phone had no space for it.
      else await removeVideos((saved) => saved === made.videoUrl)
    },
  })
  return publication

  /** Saves the video as a draft. It stays an automatic one unless the user saved it before. */
  async function saveDraft() {
    const draft = drafts.find(made.id)
    const saved = await drafts.saveFile(publication.video, !draft || draft.untilPublished).catch(console.warn)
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
    submittedVideos.add(made.id)
    // The user can edit the draft while the video uploads.
    publication.video = { ...publication.video, ...drafts.find(made.id), address }
    await saveDraft()
    if (!isOwnerSignedIn()) return false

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
    // After a second refusal, the file may be missing from the storage: upload it again.
    const isLost = reply && !isPublished && !isLoginExpired(reply.code) && ++refusals % 2 === 0
    if (isPublished || isLost) {
      publication.video = { ...publication.video, address: undefined }
      await saveDraft()
    }
    if (!isPublished) return false
    await publication.deleteDraft()
    $store.setPushVideo()
    eventBus.emit('videoPublished')
    void toast('发布成功')
    return true
  }

  async function send(signal: AbortSignal) {
    const { videoUrl, videoFrameUrl, size, duration } = publication.video
    const { tempFilePath, ...picked } = $store.state.pushVideoInfo
    // Drafts have no smaller copy, and neither has a video that is still being compressed.
    const hasCopy = tempFilePath && picked.size === size && picked.duration === duration
    const file = hasCopy ? tempFilePath : videoUrl
    const [path, opening] = await Promise.all([pathOf(file), dataOf(api.getQiNiuToken())])
    if (!path) void toast('视频已不在手机上，请重新选择')
    if (!path || !opening || signal.aborted) return undefined
    const fields = { token: opening.token, ...(isSimulated() && { frame: videoFrameUrl }) }
    const onProgress = (percent: number) => (publication.percent = percent)
    return storeFile(path, fields, { signal, onProgress })
  }
}
