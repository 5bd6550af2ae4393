import { Capacitor } from '@capacitor/core'

export type Orientation = 'portrait-primary' | 'landscape-primary'

/** Holds the screen upright or on its side. Pages hear `onResize`. */
export async function lockOrientation(orientation: Orientation) {
  const isNative = Capacitor.isNativePlatform()
  const { dataset } = document.documentElement
  // The window of a phone turns; a browser's does not, and the app turns within it (style.css).
  if (orientation === 'landscape-primary') dataset.landscape = isNative ? 'window' : 'app'
  else delete dataset.landscape
  if (!isNative) return
  const { ScreenOrientation } = await import('@capacitor/screen-orientation')
  await ScreenOrientation.lock({ orientation })
}
