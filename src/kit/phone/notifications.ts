import { Capacitor, registerPlugin } from '@capacitor/core'
import { osName } from './os'
import { simulatedPhone } from './simulated/phone'

export type NotificationState = 'authorized' | 'denied' | 'not determined'

/** Included in our Android project (`native/android/`). */
const settings = /* @__PURE__ */ registerPlugin<{ areEnabled(): Promise<{ value: boolean }> }>(
  'NotificationSettings',
)

/** Whether the phone shows this app's notifications. */
export async function notificationState(): Promise<NotificationState> {
  if (!Capacitor.isNativePlatform()) return simulatedPhone().notifications ? 'authorized' : 'denied'
  const { PushNotifications } = await import('@capacitor/push-notifications')
  const { receive } = await PushNotifications.checkPermissions()
  // Up to Android 12, apps need no permission, but the user can switch their notifications off.
  const isOff = receive === 'granted' && osName() === 'android' && !(await settings.areEnabled()).value
  if (isOff) return 'denied'
  if (receive === 'granted') return 'authorized'
  return receive === 'denied' ? 'denied' : 'not determined'
}
