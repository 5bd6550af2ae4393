import { Capacitor, registerPlugin } from '@capacitor/core'
import { nativePathOf } from './files'
import { hasPhone, simulatedBy } from './simulated/standIn'
import { noteResources } from './version'

/** Installs downloaded updates. Provided by a native plugin of its own (docs/phone.md). */
export interface UpdatesPlugin {
  /** Android: passes a package of the whole app to the phone's installer, which asks the user. */
  installApp(file: { path: string; version: string }): Promise<void>
  /** Installs new pages and pictures, which the app loads from then on until a newer build replaces them. */
  installResources(file: { path: string; version: string }): Promise<void>
}

const updates = /* @__PURE__ */ registerPlugin<UpdatesPlugin>('Updates', {
  web: simulatedBy(async () => (await import('./simulated/updates')).simulatedUpdates),
})

/** Whether this build of the app can install updates. */
export const hasUpdates = () => hasPhone() && Capacitor.isPluginAvailable('Updates')

/** `path` is a downloaded file; `version` is the name of an app's version, or the code of a resource package. */
export const installApp = (path: string, version: string) =>
  updates.installApp({ path: nativePathOf(path), version })

export async function installResources(path: string, version: string) {
  await updates.installResources({ path: nativePathOf(path), version })
  await noteResources(version)
}
