import { shallowRef, watch, type Ref } from 'vue'
import { onHide, onShow } from '@/kit'

/** The video that is playing. Only one video plays at a time in the whole app, however it was started. */
const playing = shallowRef<HTMLVideoElement>()

/**
 * Controls a video of a page. It pauses while the page is hidden and resumes when the page shows again.
 *
 *   const { play, pause } = useVideo(useTemplateRef('video'))
 *   <video ref="video" :src="address" playsinline />
 */
export function useVideo(video: Readonly<Ref<HTMLVideoElement | null>>) {
  let shown = false
  let resumesOnShow = false

  watch(video, (element, _, onCleanup) => {
    if (!element) return
    const begin = () => {
      if (playing.value !== element) playing.value?.pause()
      playing.value = element
    }
    const end = () => {
      if (playing.value === element) playing.value = undefined
    }
    element.addEventListener('play', begin)
    element.addEventListener('pause', end)
    onCleanup(() => {
      element.pause()
      end()
    })
  })

  async function play() {
    const element = video.value
    if (!element || !shown) return
    try {
      await element.play()
    } catch (error) {
      // Browsers block sound until the user has touched the page. Play muted instead.
      if (element.muted || !(error instanceof DOMException) || error.name !== 'NotAllowedError') return
      element.muted = true
      await element.play().catch(() => {})
    }
  }
  const pause = () => video.value?.pause()

  onHide(() => {
    shown = false
    resumesOnShow = video.value?.paused === false
    pause()
  })
  onShow(() => {
    shown = true
    if (resumesOnShow) void play()
  })

  return { play, pause, playing }
}
