import { Capacitor } from '@capacitor/core'
import { pressBack } from '../pages/stack'

/** Handles Android's back key. A browser's back button arrives through its history. */
export async function followBackKey() {
  if (Capacitor.getPlatform() !== 'android') return
  const { App } = await import('@capacitor/app')
  await App.addListener('backButton', () => void pressBack())
}
