import { Capacitor } from '@capacitor/core'
import { pressBack } from '../pages/stack'

/** The back key of Android. A browser's back button comes by its history. */
export async function followBackKey() {
  if (Capacitor.getPlatform() !== 'android') return
  const { App } = await import('@capacitor/app')
  await App.addListener('backButton', () => void pressBack())
}
