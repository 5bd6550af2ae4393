import { Capacitor } from '@capacitor/core'
import { openLazyLayer } from '../layers'
import { whileInOtherApp } from './foreground'
import { isSimulated } from './simulated/standIn'

let begin: () => void = () => {}

/** The app's start tells how to start anew. */
export const setRestart = (run: () => void) => void (begin = run)

/** Starts the app anew, at its first page. */
export const restartApp = () => begin()

/** The same with the newest code that the phone has. */
export const reloadApp = () => location.replace('/')

/** Ends the app. A played phone shows its home screen, where the app's icon starts it again. */
export async function quitApp() {
  const platform = Capacitor.getPlatform()
  if (platform === 'android') {
    const { App } = await import('@capacitor/app')
    return App.exitApp()
  }
  // No app may end itself on an iPhone or in a browser: there it starts anew, and asks again what the person has refused.
  if (isSimulated())
    await whileInOtherApp(() => openLazyLayer(() => import('./simulated/HomeScreen.vue'), {}, undefined))
  restartApp()
  // Whoever asked for the end belongs to the run that is over.
  await new Promise(() => {})
}
