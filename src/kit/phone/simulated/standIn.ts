import { Capacitor, CapacitorException, ExceptionCode } from '@capacitor/core'

/** Path of the stand-in backend on the app's own host. Deployments configure real servers instead. */
const standIn = '/servers/'

/**
 * Whether phone services are available: on a real phone, or in a browser that simulates one. A browser does so only
 * with the stand-in backend, since real servers never learn the result of a simulated payment.
 */
export const hasPhone = () => Capacitor.isNativePlatform() || import.meta.env.APP_BASE_URL.startsWith(standIn)

export const isSimulated = () => !Capacitor.isNativePlatform() && hasPhone()

const onlyInApp = '浏览器不支持此功能，请在App中使用'

export function requirePhone() {
  if (!hasPhone()) throw new CapacitorException(onlyInApp, ExceptionCode.Unavailable)
}

/**
 * Tells the user that this device lacks one of the app's native plugins. Undefined if it has or simulates the plugin.
 */
export function missingPluginText(name: 'LivePlayer' | 'LivePusher' | 'ServiceChat') {
  if (!hasPhone()) return onlyInApp
  return isSimulated() || Capacitor.isPluginAvailable(name) ? undefined : '当前版本不支持此功能'
}

/**
 * Copies the options of a plugin call, like the bridge to a real phone. It cannot copy everything: for iPhones, not
 * Vue's reactive objects, for example.
 */
export function copyOptions<Options>(options: Options): Options {
  try {
    return structuredClone(options)
  } catch (error) {
    // Callers may catch the error, so it is logged as well.
    console.error(new TypeError('A phone cannot receive these options', { cause: error }))
    throw error
  }
}

/** For `registerPlugin`: loads the browser's simulation of a plugin, where simulating is allowed. */
export const simulatedBy =
  <Plugin extends object>(load: () => Promise<Plugin>) =>
  async () => {
    requirePhone()
    return new Proxy(await load(), {
      get(plugin, name) {
        const method: unknown = Reflect.get(plugin, name)
        if (typeof method !== 'function') return method
        return (options: unknown, ...callbacks: unknown[]) =>
          method.call(plugin, copyOptions(options), ...callbacks) as unknown
      },
    })
  }
