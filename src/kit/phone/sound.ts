import { onScopeDispose, reactive } from 'vue'
import { onHide } from '../pages/page'

/** There is never a second one in the app. */
let sounding: (() => void) | undefined

/** Whatever sounds, it ends. */
export const stopSound = () => sounding?.()

/**
 * Plays sounds, one at a time. It ends with its page, and as soon as another begins.
 *
 *   const sound = useSound()
 *   <button @click="sound.play(message.path)">{{ sound.source === message.path ? '正在播放' : '播放' }}</button>
 */
export function useSound(onEnd?: () => void) {
  let audio: HTMLAudioElement | undefined

  const sound = reactive({
    /** What plays, or has been paused. */
    source: '',
    paused: false,
    /** How much has been played, from 0 to 1. */
    played: 0,
    /** From where it was paused; else from the beginning. Answers false where it cannot be played. */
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
        // Another took its place before it began.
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
