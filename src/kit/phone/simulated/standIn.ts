import { Capacitor, CapacitorException, ExceptionCode } from '@capacitor/core'

/** Path of the stand-in backend on the app's own host. Deployments configure real servers instead. */
const standIn = '/servers/'

/**
 * Whether phone services are available: on a real phone, or in a browser that simulates one. A browser does so only
 * with the stand-in backend, since real servers never learn the result of a simulated payment.
 */
export const hasPhone = () => Capacitor.isNativePlatform() || import.meta.env.APP_BASE_URL.startsWith(standIn)

export const isSimulated = () => !Capacitor.isNativePlatform() && hasPhone()

export function requirePhone() {
  if (!hasPhone())
    throw new CapacitorException('浏览器不支持此功能，请在App中使用', ExceptionCode.Unavailable)
}

/** For `registerPlugin`: loads the browser's simulation of a plugin, where simulating is allowed. */
export const simulatedBy =
  <Plugin>(load: () => Promise<Plugin>) =>
  async () => {
    requirePhone()
    return load()
  }
