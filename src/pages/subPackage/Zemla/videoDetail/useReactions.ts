import { addressOf, compressPicture, toast } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import { feedApi, type MallVideo } from '@/common/api/feed'
import { shareCard } from '@/common/miniProgram'
import { isSignedIn } from '@/common/navigation'
import { isLoginExpired, type ApiEnvelope } from '@/common/reply'
import { useApp } from '@/common/services'
import { keepVideoChange } from '@/common/videoChanges'
import { useLeaveLater } from '@/components/useLeaveLater'
import { useSubmit } from '@/components/useSubmit'

/** Liking and sharing a video. The feed hears of it. */
export function useReactions() {
  const { $common } = useApp()
  const api = useApi(feedApi)
  const leaveLater = useLeaveLater()

  /** A guest signs in, and comes back to the video. */
  async function hasAgreed({ success, code, message }: ApiEnvelope) {
    if (success) return true
    if (!isLoginExpired(code)) void toast(message, { mask: true })
    else if (!isSignedIn()) {
      await toast('您还未登录哟，请登录后操作', { mask: true })
      void leaveLater($common.signIn, 2000)
    }
    return false
  }

  function change(video: MallVideo, to: Partial<MallVideo>) {
    Object.assign(video, to)
    keepVideoChange({ ...video, id: String(video.id) })
  }

  const like = useSubmit(async (video: MallVideo) => {
    const hasUserLiked = !video.hasUserLiked
    const reply = await (hasUserLiked ? api.likeVideo : api.cancelLikeVideo)({ videoId: video.id })
    if (await hasAgreed(reply))
      change(video, { hasUserLiked, likeNum: video.likeNum + (hasUserLiked ? 1 : -1) })
  })

  const share = useSubmit(async (video: MallVideo) => {
    if (!(await hasAgreed(await api.shareVideo({ videoId: video.id })))) return
    // WeChat takes small pictures only.
    const picture = await compressPicture(video.frontImage, { quality: 20, scale: 50 })
    const path = addressOf('pages/subPackage/Zemla/videoDetail', { videoData: JSON.stringify(video) })
    if ((await shareCard(video.title, picture, path)) === 'shared')
      change(video, { shareNum: video.shareNum + 1 })
    else void toast('分享失败')
  })

  return { like, share }
}
