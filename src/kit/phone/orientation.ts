import { Capacitor } from '@capacitor/core'

export type Orientation = 'portrait-primary' | 'landscape-primary'

/** Holds the screen upright or on its side. Pages hear `onResize`. */
export async function lockOrientation(orientation: Orientation) {
  if (!Capacitor.isNativePlatform()) {
    // No browser turns its window: the app turns inside it (style.css).
    document.documentElement.toggleAttribute('data-landscape', orientation === 'landscape-primary')
    return
  }
  const { ScreenOrientation } = await import('@capacitor/screen-orientation')
  await ScreenOrientation.lock({ orientation })
}
