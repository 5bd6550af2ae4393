import { Capacitor, registerPlugin } from '@capacitor/core'
import { placeOf } from './files'
import { hasPhone, played } from './play/standIn'
import { noteResources } from './version'

/** Puts downloaded packages in their place. An app brings it as a plugin of its own (docs/phone.md). */
export interface UpdatesPlugin {
  /** Android: hands a package of the whole app to the phone's installer, which asks the person. */
  installApp(file: { path: string; version: string }): Promise<void>
  /** Takes over new pages and pictures, with which the app loads from then on, until a newer build replaces them. */
  installResources(file: { path: string; version: string }): Promise<void>
}

const updates = /* @__PURE__ */ registerPlugin<UpdatesPlugin>('Updates', {
  web: played(async () => (await import('./play/updates')).playedUpdates),
})

/** Whether this build of the app has them. */
export const hasUpdates = () => hasPhone() && Capacitor.isPluginAvailable('Updates')

/** `path` is that of a download; `version` is the package's name, or its code for resources. */
export const installApp = (path: string, version: string) =>
  updates.installApp({ path: placeOf(path), version })

export async function installResources(path: string, version: string) {
  await updates.installResources({ path: placeOf(path), version })
  await noteResources(version)
}
