import { Capacitor } from '@capacitor/core'
import { osName } from './os'

export interface PushEvents {
  /** The phone is known to the push service under this id, which servers need to reach it. */
  registered: (id: string) => void
  received: () => void
  /** The person has tapped a notification. */
  opened: () => void
}

/** Connects to the push service; the function given back ends it. */
export async function startPush(events: PushEvents): Promise<() => void> {
  if (!Capacitor.isNativePlatform()) return (await import('./simulated/push')).simulatePush(events)
  // Without the key of Google's service its module would end the app right here.
  if (osName() === 'android' && !import.meta.env.APP_FIREBASE) return () => {}
  const { PushNotifications } = await import('@capacitor/push-notifications')
  await PushNotifications.addListener('registration', ({ value }) => events.registered(value))
  await PushNotifications.addListener('registrationError', ({ error }) => console.warn(error))
  await PushNotifications.addListener('pushNotificationReceived', events.received)
  await PushNotifications.addListener('pushNotificationActionPerformed', events.opened)
  await PushNotifications.requestPermissions()
  await PushNotifications.register()
  return () => void PushNotifications.removeAllListeners()
}

/** Takes the number off the app's icon. */
export async function clearBadge() {
  if (!Capacitor.isNativePlatform()) return
  const { Badge } = await import('@capawesome/capacitor-badge')
  await Badge.clear()
}
