import { Capacitor } from '@capacitor/core'

/** Hides the phone's splash screen, which stays until the app has something to show. */
export async function hideStartScreen() {
  if (!Capacitor.isNativePlatform()) return
  const { SplashScreen } = await import('@capacitor/splash-screen')
  await SplashScreen.hide()
}
