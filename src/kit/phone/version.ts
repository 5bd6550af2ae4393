import { Capacitor } from '@capacitor/core'
import { version } from '../../../package.json'

/** Name and code of the running version. */
export async function runningVersion() {
  if (!Capacitor.isNativePlatform()) {
    const { playedPhone } = await import('./play/phone')
    return { name: version, code: import.meta.env.APP_VERSION_CODE, ...playedPhone().version }
  }
  const { App } = await import('@capacitor/app')
  const { version: name, build: code } = await App.getInfo()
  return { name, code }
}
