import { Capacitor } from '@capacitor/core'

export type Orientation = 'portrait-primary' | 'landscape-primary'

/** Locks the screen to portrait or landscape. Pages receive `onResize`. */
export async function lockOrientation(orientation: Orientation) {
  const isNative = Capacitor.isNativePlatform()
  const { dataset } = document.documentElement
  // A phone rotates its window. A browser cannot, so the app is rotated within it (style.css).
  if (orientation === 'landscape-primary') dataset.landscape = isNative ? 'window' : 'app'
  else delete dataset.landscape
  if (!isNative) return
  const { ScreenOrientation } = await import('@capacitor/screen-orientation')
  await ScreenOrientation.lock({ orientation })
}
