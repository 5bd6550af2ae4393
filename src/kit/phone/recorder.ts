import { onScopeDispose, reactive } from 'vue'
import { onHide } from '../pages/page'
import { requestPermission } from './permissions'
import { isSimulated } from './simulated/standIn'
import { stopSound } from './sound'

/** Takes up what is said until it is stopped. */
export interface Microphone {
  stop: () => Promise<Blob>
}

export interface Recording {
  /** Serves as the source of `useSound`, and for uploads. */
  path: string
  /** Of its length; 0, and no path, when it was stopped before it had begun. */
  seconds: number
}

/**
 * Records what somebody says, for at most a minute unless `most` says more. What is being recorded when the page is
 * left is dropped.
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
    /** Whole ones that have been recorded. */
    seconds: 0,
    /** Answers false where nothing can be recorded: the person has refused it, or there is no microphone. */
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

/** Phones play the first kind everywhere; older ones record the second. */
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
