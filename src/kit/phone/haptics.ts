import { Capacitor } from '@capacitor/core'

/** A short haptic tick. */
export async function vibrate() {
  if (!Capacitor.isNativePlatform()) return void navigator.vibrate?.(12)
  const { Haptics, ImpactStyle } = await import('@capacitor/haptics')
  await Haptics.impact({ style: ImpactStyle.Light })
}
