import { shallowRef, watch, type Ref } from 'vue'
import { onHide, onShow } from '@/kit'

/** The video that plays now: there is never a second one in the app, however each was started. */
const playing = shallowRef<HTMLVideoElement>()

/**
 * The video of a page. It rests while the page is covered, and goes on when the page shows again.
 *
 *   const { play, pause } = useVideo(useTemplateRef('video'))
 *   <video ref="video" :src="address" playsinline />
 */
export function useVideo(video: Readonly<Ref<HTMLVideoElement | null>>) {
  let shown = false
  let goesOn = false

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
      // Browsers let nothing sound before the person has touched the page.
      if (element.muted || !(error instanceof DOMException) || error.name !== 'NotAllowedError') return
      element.muted = true
      await element.play().catch(() => {})
    }
  }
  const pause = () => video.value?.pause()

  onHide(() => {
    shown = false
    goesOn = video.value?.paused === false
    pause()
  })
  onShow(() => {
    shown = true
    if (goesOn) void play()
  })

  return { play, pause, playing }
}
