import { Capacitor, CapacitorException, ExceptionCode } from '@capacitor/core'

/** The stand-in answers at this address of the app's own; a deployment's settings name real servers. */
const standIn = '/servers/'

/**
 * Whether the app has a phone around it: a real one, or one that a browser plays. It does so only before the stand-in
 * for the servers, since a real server never hears how a played payment ends.
 */
export const hasPhone = () => Capacitor.isNativePlatform() || import.meta.env.APP_BASE_URL.startsWith(standIn)

export const isSimulated = () => !Capacitor.isNativePlatform() && hasPhone()

export function requirePhone() {
  if (!hasPhone())
    throw new CapacitorException('浏览器不支持此功能，请在App中使用', ExceptionCode.Unavailable)
}

/** For `registerPlugin`: what plays the plugin in a browser, where that may be. */
export const simulatedBy =
  <Plugin>(load: () => Promise<Plugin>) =>
  async () => {
    requirePhone()
    return load()
  }
