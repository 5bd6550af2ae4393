import { Capacitor } from '@capacitor/core'
import { openLazyLayer } from '../loadCode'
import { whileInOtherApp } from './foreground'
import { hasPhone, isSimulated } from './simulated/standIn'

let begin: () => void = () => {}

/** Set by the app's start code. */
export const setRestart = (run: () => void) => void (begin = run)

/** Restarts the app at its first page. */
export const restartApp = () => begin()

/** Closes the app. A simulated phone shows its home screen, where the app's icon opens it again. */
export async function quitApp() {
  const platform = Capacitor.getPlatform()
  if (platform === 'android') {
    const { App } = await import('@capacitor/app')
    return App.exitApp()
  }
  // Apps cannot close themselves on an iPhone or in a browser. There the app restarts, and asks again what the user has
  // refused. A browser reloads the current page, which may be a friend's link.
  if (isSimulated())
    await whileInOtherApp(() =>
      openLazyLayer(undefined, () => import('./simulated/HomeScreen.vue'), {}, undefined),
    )
  if (hasPhone()) restartApp()
  else location.reload()
  // Never resolves, since the caller belongs to the run that has ended.
  await new Promise(() => {})
}
