import { Capacitor } from '@capacitor/core'
import { showLayer } from '../layers'
import { inOtherApp } from './foreground'

let begin: () => void = () => {}

/** The app's start tells how to start anew. */
export const setRestart = (run: () => void) => void (begin = run)

/** Starts the app anew, at its first page. */
export const restartApp = () => begin()

/** Ends the app. Where an app cannot end itself, the phone's home screen is played; its icon starts the app. */
export async function quitApp() {
  if (Capacitor.getPlatform() === 'android') {
    const { App } = await import('@capacitor/app')
    return App.exitApp()
  }
  await inOtherApp(() => showLayer(() => import('./play/HomeScreen.vue'), {}, undefined))
  restartApp()
}
