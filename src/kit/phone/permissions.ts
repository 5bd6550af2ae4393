import { Capacitor, type PermissionState } from '@capacitor/core'
import { isLocationOn } from './location'
import { osName } from './os'
import { simulatedPhone } from './simulated/phone'
import { hasPhone } from './simulated/standIn'

/** What an app must ask for before it may use it. */
export type PermissionId =
  'WRITE_EXTERNAL_STORAGE' | 'ACCESS_FINE_LOCATION' | 'CAMERA' | 'RECORD_AUDIO' | 'CALL_PHONE'

/** "refusedForGood": the phone will not ask again; only its settings can change that (`openAppSettings`). */
export type PermissionAnswer = 'granted' | 'refused' | 'refusedForGood'

/** Whether the app may already, without asking. */
export async function hasPermission(id: PermissionId) {
  if (needsNone(id)) return true
  if (Capacitor.isNativePlatform()) return isGranted(await phoneState(id, false))
  return simulatedPhone().permissions[id] === 'granted'
}

/** Asks for a permission; the phone shows its own dialog unless the answer is known. */
export async function requestPermission(id: PermissionId): Promise<PermissionAnswer> {
  if (needsNone(id)) return 'granted'
  if (!Capacitor.isNativePlatform())
    return (await import('./simulated/permissions')).askSimulatedPermission(id)
  const state = await phoneState(id, true)
  if (isGranted(state)) return 'granted'
  return state === 'denied' ? 'refusedForGood' : 'refused'
}

/** A browser asks the person itself, and an iPhone does so before each call. */
const needsNone = (id: PermissionId) => !hasPhone() || (id === 'CALL_PHONE' && osName() === 'ios')

type State = PermissionState | 'limited'
/** Some of the pictures are enough: the person chose which. */
const isGranted = (state: State) => state === 'granted' || state === 'limited'

/** What the phone says; with `callServer` it shows its dialog first, where it still may. */
async function phoneState(id: PermissionId, ask: boolean): Promise<State> {
  switch (id) {
    case 'CAMERA':
    case 'WRITE_EXTERNAL_STORAGE': {
      const { Camera } = await import('@capacitor/camera')
      const kind = id === 'CAMERA' ? 'camera' : 'photos'
      const states = ask ? Camera.requestPermissions({ permissions: [kind] }) : Camera.checkPermissions()
      return (await states)[kind]
    }
    case 'ACCESS_FINE_LOCATION': {
      // With the phone's location service off, nothing can be asked.
      if (!(await isLocationOn())) return 'prompt'
      const { Geolocation } = await import('@capacitor/geolocation')
      return (await (ask ? Geolocation.requestPermissions() : Geolocation.checkPermissions())).location
    }
    case 'RECORD_AUDIO':
      return ask ? openMicrophone() : microphone
    case 'CALL_PHONE':
      // The app hands the number to the phone's dialler, for which it needs nothing.
      return 'granted'
  }
}

/** Web views do not tell whether the app may use the microphone: it is known once that has been opened. */
let microphone: State = 'prompt'

/** Nobody answers the phone's question faster than that, in ms: it has not asked. */
const quickest = 300

async function openMicrophone() {
  const asked = Date.now()
  try {
    const sound = await navigator.mediaDevices.getUserMedia({ audio: true })
    for (const track of sound.getTracks()) track.stop()
    microphone = 'granted'
  } catch {
    microphone = Date.now() - asked < quickest ? 'denied' : 'prompt'
  }
  return microphone
}
