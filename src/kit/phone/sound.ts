import { onScopeDispose, reactive } from 'vue'
import { onHide } from '../pages/page'

/** Stops the sound that is playing. There is at most one in the app. */
let sounding: (() => void) | undefined

export const stopSound = () => sounding?.()

/**
 * Plays one sound at a time. Stops when its page is left and when another sound starts.
 *
 *   const sound = useSound()
 *   <button @click="sound.play(message.path)">{{ sound.source === message.path ? '正在播放' : '播放' }}</button>
 */
export function useSound(onEnd?: () => void) {
  let audio: HTMLAudioElement | undefined

  const sound = reactive({
    /** The sound that is playing or paused. */
    source: '',
    paused: false,
    /** Progress from 0 to 1. */
    played: 0,
    /** Continues after a pause; otherwise starts at the beginning. Returns false when the sound cannot be played. */
    async play(source: string) {
      if (sounding !== stop) stopSound()
      sounding = stop
      audio ??= open()
      if (sound.source !== source) {
        audio.src = source
        sound.played = 0
      }
      sound.source = source
      sound.paused = false
      try {
        await audio.play()
      } catch {
        // Another sound was started, or this one paused, before it began.
        if (sound.source !== source || sound.paused) return true
        stop()
        return false
      }
      return true
    },
    pause() {
      audio?.pause()
      sound.paused = sound.source !== ''
    },
    stop,
  })

  function open() {
    const opened = new Audio()
    opened.ontimeupdate = () => (sound.played = opened.currentTime / opened.duration || 0)
    opened.onended = () => {
      stop()
      onEnd?.()
    }
    return opened
  }
  function stop() {
    if (sounding === stop) sounding = undefined
    audio?.pause()
    sound.source = ''
    sound.paused = false
    sound.played = 0
  }
  onHide(stop)
  onScopeDispose(stop)
  return sound
}
