import { Capacitor } from '@capacitor/core'
import { simulatedPhone } from './simulated/phone'

export type NotificationState = 'authorized' | 'denied' | 'not determined'

/** Whether the phone shows this app's notifications. */
export async function notificationState(): Promise<NotificationState> {
  if (!Capacitor.isNativePlatform()) return simulatedPhone().notifications ? 'authorized' : 'denied'
  const { PushNotifications } = await import('@capacitor/push-notifications')
  const { receive } = await PushNotifications.checkPermissions()
  if (receive === 'granted') return 'authorized'
  return receive === 'denied' ? 'denied' : 'not determined'
}
