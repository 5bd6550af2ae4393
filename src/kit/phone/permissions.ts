import { Capacitor, type PermissionState } from '@capacitor/core'
import { osName } from './os'

/** What an app must ask for before it may use it. */
export type PermissionId =
  'WRITE_EXTERNAL_STORAGE' | 'ACCESS_FINE_LOCATION' | 'CAMERA' | 'RECORD_AUDIO' | 'CALL_PHONE'

/** "refusedForGood": the phone will not ask again; only its settings can change that (`openAppSettings`). */
export type PermissionAnswer = 'granted' | 'refused' | 'refusedForGood'

/** Whether the app may already, without asking. */
export async function hasPermission(id: PermissionId) {
  if (needsNone(id)) return true
  if (Capacitor.isNativePlatform()) return isGranted(await native[id].check())
  const { playedPhone } = await import('./play/phone')
  return playedPhone().permissions[id] === 'granted'
}

/** Asks for a permission; the phone shows its own dialog unless the answer is known. */
export async function requestPermission(id: PermissionId): Promise<PermissionAnswer> {
  if (needsNone(id)) return 'granted'
  if (!Capacitor.isNativePlatform()) return (await import('./play/permissions')).askPlayedPermission(id)
  const state = await native[id].request()
  if (isGranted(state)) return 'granted'
  return state === 'denied' ? 'refusedForGood' : 'refused'
}

/** An iPhone asks the person itself before each call. */
const needsNone = (id: PermissionId) => id === 'CALL_PHONE' && osName() === 'ios'

type State = PermissionState | 'limited'
/** Some of the pictures are enough: the person chose which. */
const isGranted = (state: State) => state === 'granted' || state === 'limited'

const camera = async () => (await import('@capacitor/camera')).Camera
const location = async () => (await import('@capacitor/geolocation')).Geolocation

const native: Record<PermissionId, { check: () => Promise<State>; request: () => Promise<State> }> = {
  CAMERA: {
    check: async () => (await (await camera()).checkPermissions()).camera,
    request: async () => (await (await camera()).requestPermissions({ permissions: ['camera'] })).camera,
  },
  WRITE_EXTERNAL_STORAGE: {
    check: async () => (await (await camera()).checkPermissions()).photos,
    request: async () => (await (await camera()).requestPermissions({ permissions: ['photos'] })).photos,
  },
  ACCESS_FINE_LOCATION: {
    check: async () => (await (await location()).checkPermissions()).location,
    request: async () => (await (await location()).requestPermissions()).location,
  },
  RECORD_AUDIO: {
    check: microphoneState,
    async request() {
      try {
        const sound = await navigator.mediaDevices.getUserMedia({ audio: true })
        for (const track of sound.getTracks()) track.stop()
        return 'granted'
      } catch {
        return microphoneState()
      }
    },
  },
  // The app hands the number to the phone's dialler, for which it needs nothing.
  CALL_PHONE: { check: async () => 'granted', request: async () => 'granted' },
}

async function microphoneState(): Promise<State> {
  return (await navigator.permissions.query({ name: 'microphone' })).state
}
