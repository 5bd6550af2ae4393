import { Capacitor } from '@capacitor/core'

/** Colour of the clock and icons in the phone's status bar, which lies over the page. */
export async function setStatusBarText(colour: 'black' | 'white') {
  if (!Capacitor.isNativePlatform()) return
  const { StatusBar, Style } = await import('@capacitor/status-bar')
  await StatusBar.setStyle({ style: colour === 'white' ? Style.Dark : Style.Light })
}

/** In px. */
export async function statusBarHeight() {
  const { StatusBar } = await import('@capacitor/status-bar')
  return (await StatusBar.getInfo()).height
}
