import { Capacitor } from '@capacitor/core'

/** Takes the phone's start screen away, which stands until the app has something to show. */
export async function hideStartScreen() {
  if (!Capacitor.isNativePlatform()) return
  const { SplashScreen } = await import('@capacitor/splash-screen')
  await SplashScreen.hide()
}
