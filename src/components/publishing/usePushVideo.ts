import { coverPage, saveFile, type PictureSource } from '@/kit'
import { useApp } from '@/common/services'
import { chooseSource } from '../pictures/choosePictures'
import { chooseVideo } from '../pictures/chooseVideo'
import { useSubmit } from '../useSubmit'
import { removeAbandonedVideos, type UnpublishedVideo } from './useVideoDrafts'

/** Lets the user record or select a video, then opens the page to publish it. */
export function usePushVideo() {
  const { $common, $store } = useApp()
  const selectVideo = useSubmit(async (wanted?: PictureSource) => {
    const source = await chooseSource(wanted)
    const picked = source && (await chooseVideo(source))
    if (!picked) return undefined
    const { path, name, size, duration } = picked
    void $store.compressVideopath({ tempFilePath: path, size, duration })

    // The address that the picker returns is invalid after a reload.
    const uncover = coverPage('正在载入视频')
    await removeAbandonedVideos().catch(console.warn)
    const videoUrl = await saveFile(path, name.replace(/^.*\./, 'video.')).catch((error: unknown) => {
      console.warn('The video is there only until the app ends', error)
      return path
    })
    uncover()
    const data: Partial<UnpublishedVideo> = { videoUrl, size, duration: Math.floor(duration) }
    return $common.routerJump('/pages_live_app/pushVideo', 'navigateTo', { data })
  })
  return { selectVideo }
}
