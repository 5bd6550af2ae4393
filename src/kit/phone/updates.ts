import { Capacitor, registerPlugin } from '@capacitor/core'
import { nativePathOf } from './files'
import { hasPhone, simulatedBy } from './simulated/standIn'
import { noteResources } from './version'

/** Puts downloaded packages in their place. An app brings it as a plugin of its own (docs/phone.md). */
export interface UpdatesPlugin {
  /** Android: hands a package of the whole app to the phone's installer, which asks the person. */
  installApp(file: { path: string; version: string }): Promise<void>
  /** Takes over new pages and pictures, with which the app loads from then on, until a newer build replaces them. */
  installResources(file: { path: string; version: string }): Promise<void>
}

const updates = /* @__PURE__ */ registerPlugin<UpdatesPlugin>('Updates', {
  web: simulatedBy(async () => (await import('./simulated/updates')).simulatedUpdates),
})

/** Whether this build of the app has them. */
export const hasUpdates = () => hasPhone() && Capacitor.isPluginAvailable('Updates')

/** `path` is that of a download; `version` is the package's name, or its code for resources. */
export const installApp = (path: string, version: string) =>
  updates.installApp({ path: nativePathOf(path), version })

export async function installResources(path: string, version: string) {
  await updates.installResources({ path: nativePathOf(path), version })
  await noteResources(version)
}
