import { Capacitor, type PermissionState } from '@capacitor/core'
import { deviceInfo } from './device'
import { isLocationOn, locationPermission } from './location'
import { osName } from './os'
import { simulatedPhone } from './simulated/phone'
import { hasPhone } from './simulated/standIn'
import { readStored, store } from '../storage'

/** Services that need the user's permission. */
export type PermissionId =
  'WRITE_EXTERNAL_STORAGE' | 'ACCESS_FINE_LOCATION' | 'CAMERA' | 'RECORD_AUDIO' | 'CALL_PHONE'

/** "refusedForGood": the phone will not ask again; the user can only change it in the settings (`openAppSettings`). */
export type PermissionAnswer = 'granted' | 'refused' | 'refusedForGood'

/** Whether the permission is granted, without asking. */
export async function hasPermission(id: PermissionId) {
  if (needsNone(id)) return true
  if (Capacitor.isNativePlatform()) return isGranted(await phoneState(id, false))
  return simulatedPhone().permissions[id] === 'granted'
}

/** Requests a permission. The phone shows its own dialog unless the answer is already known. */
export async function requestPermission(id: PermissionId): Promise<PermissionAnswer> {
  if (needsNone(id)) return 'granted'
  if (!Capacitor.isNativePlatform())
    return (await import('./simulated/permissions')).askSimulatedPermission(id)
  const state = await phoneState(id, true)
  if (isGranted(state)) return 'granted'
  return state === 'denied' ? 'refusedForGood' : 'refused'
}

/** A browser asks the user by itself, and an iPhone does so before each call. */
const needsNone = (id: PermissionId) => !hasPhone() || (id === 'CALL_PHONE' && osName() === 'ios')

type State = PermissionState | 'limited'
/** "limited": the user has shared only some of their pictures, which is enough. */
const isGranted = (state: State) => state === 'granted' || state === 'limited'

/**
 * The phone's current state. With `mayAsk`, the phone first shows its dialog, unless the user has already refused for
 * good.
 */
async function phoneState(id: PermissionId, mayAsk: boolean): Promise<State> {
  switch (id) {
    case 'CAMERA':
      return cameraState('camera', mayAsk)
    case 'WRITE_EXTERNAL_STORAGE':
      return osName() === 'android' ? storageState(mayAsk) : cameraState('photos', mayAsk)
    case 'ACCESS_FINE_LOCATION':
      // Nothing can be requested while the phone's location service is off.
      return (await isLocationOn()) ? (await locationPermission(mayAsk)).state : 'prompt'
    case 'RECORD_AUDIO':
      // Opening it shows no dialog when the user has already decided. Their decision may have changed since.
      return mayAsk || microphone === 'denied' || (microphone === 'prompt' && readStored('microphoneAllowed'))
        ? openMicrophone()
        : microphone
    case 'CALL_PHONE':
      // The phone's dialler makes the call, so the app needs no permission.
      return 'granted'
  }
}

async function cameraState(kind: 'camera' | 'photos', mayAsk: boolean) {
  const { Camera } = await import('@capacitor/camera')
  const states = mayAsk ? Camera.requestPermissions({ permissions: [kind] }) : Camera.checkPermissions()
  return (await states)[kind]
}

/** Whether uploads and downloads need access to the phone's storage: up to Android 10. */
export const transfersNeedStorage = async () =>
  Capacitor.getPlatform() === 'android' && ((await deviceInfo()).androidSDKVersion ?? 0) < 30

async function storageState(mayAsk: boolean): Promise<State> {
  if (!(await transfersNeedStorage())) return 'granted'
  const { FileTransfer } = await import('@capacitor/file-transfer')
  // The plugin has the methods of all plugins, although its types do not declare them.
  const plugin = FileTransfer as unknown as Record<
    'checkPermissions' | 'requestPermissions',
    () => Promise<{ publicStorage: PermissionState }>
  >
  return (await (mayAsk ? plugin.requestPermissions() : plugin.checkPermissions())).publicStorage
}

/** Web views do not report the microphone's permission. It is known only after an attempt to open it. */
let microphone: State = 'prompt'

/** In ms. A faster refusal cannot come from a user: the phone did not ask. */
const quickest = 300

async function openMicrophone() {
  const startedAt = Date.now()
  try {
    const sound = await navigator.mediaDevices.getUserMedia({ audio: true })
    for (const track of sound.getTracks()) track.stop()
    microphone = 'granted'
  } catch {
    microphone = Date.now() - startedAt < quickest ? 'denied' : 'prompt'
  }
  store('microphoneAllowed', microphone === 'granted')
  return microphone
}
