import { Capacitor } from '@capacitor/core'
import { version } from '../../../package.json'
import { playedPhone } from './play/phone'

/** Name and code of the running version. */
export async function runningVersion() {
  if (!Capacitor.isNativePlatform()) {
    return { name: version, code: import.meta.env.APP_VERSION_CODE, ...playedPhone().version }
  }
  const { App } = await import('@capacitor/app')
  const { version: name, build: code } = await App.getInfo()
  return { name, code }
}
