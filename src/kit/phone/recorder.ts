import { onScopeDispose, reactive } from 'vue'
import { onHide } from '../pages/page'
import { requestPermission } from './permissions'
import { isSimulated } from './simulated/standIn'
import { stopSound } from './sound'

/** A running recording. */
export interface Microphone {
  stop: () => Promise<Blob>
}

export interface Recording {
  /** Can be played with `useSound` and uploaded. */
  path: string
  /** Length of the recording; 0, without a path, when it was stopped before it started. */
  seconds: number
}

/**
 * Records audio, for at most a minute unless `most` says otherwise. A recording is dropped when the user leaves the
 * page.
 *
 *   const recorder = useRecorder(({ path, seconds }) => (seconds < 1 ? toast('录音时间太短') : send(path, seconds)))
 *   if (!(await recorder.start())) void toast('无法使用麦克风')
 *   recorder.stop()
 */
export function useRecorder(onDone: (recording: Recording) => unknown, { most = 60 } = {}) {
  let microphone: Microphone | undefined
  let attempt = 0
  let began = 0
  let counting: ReturnType<typeof setInterval> | undefined

  function end() {
    attempt++
    clearInterval(counting)
    recorder.state = 'off'
    const ended = microphone?.stop()
    microphone = undefined
    return ended
  }

  const recorder = reactive({
    state: 'off' as 'off' | 'starting' | 'on',
    /** Whole seconds recorded so far. */
    seconds: 0,
    /** Returns false when the user has refused the permission or there is no microphone. */
    async start() {
      void end()
      stopSound()
      const own = attempt
      recorder.state = 'starting'
      recorder.seconds = 0
      const opened = await openMicrophone()
      if (own !== attempt) {
        void opened?.stop()
        return true
      }
      recorder.state = opened ? 'on' : 'off'
      if (!opened) return false
      microphone = opened
      began = Date.now()
      counting = setInterval(() => ++recorder.seconds >= most && recorder.stop(), 1000)
      return true
    },
    async stop() {
      if (recorder.state === 'off') return
      const seconds = recorder.state === 'on' ? Math.min(most, (Date.now() - began) / 1000) : 0
      const sound = await end()
      onDone({ path: sound ? URL.createObjectURL(sound) : '', seconds })
    },
    cancel: () => void end(),
  })
  onHide(recorder.cancel)
  onScopeDispose(recorder.cancel)
  return recorder
}

/** All phones can play the first format. Older browsers can only record the second. */
const kinds = ['audio/mp4', 'audio/webm']

async function openMicrophone(): Promise<Microphone | undefined> {
  if ((await requestPermission('RECORD_AUDIO')) !== 'granted') return undefined
  try {
    const stream = await navigator.mediaDevices.getUserMedia({ audio: true })
    const type = kinds.find((kind) => MediaRecorder.isTypeSupported(kind))
    const recorder = new MediaRecorder(stream, { mimeType: type })
    const parts: Blob[] = []
    recorder.ondataavailable = ({ data }) => void parts.push(data)
    const stopped = new Promise((done) => (recorder.onstop = done))
    recorder.start()
    return {
      async stop() {
        if (recorder.state !== 'inactive') recorder.stop()
        await stopped
        for (const track of stream.getTracks()) track.stop()
        return new Blob(parts, { type })
      },
    }
  } catch {
    return isSimulated() ? (await import('./simulated/microphone')).hum() : undefined
  }
}
