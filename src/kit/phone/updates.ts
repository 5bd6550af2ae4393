import { Capacitor, registerPlugin } from '@capacitor/core'

/** Puts downloaded packages in their place. An app brings it as a plugin of its own (docs/phone.md). */
export interface UpdatesPlugin {
  /** Android: hands a package of the whole app to the phone's installer, which asks the person. */
  installApp(file: { path: string; version: string }): Promise<void>
  /** Takes over new pages and pictures; the next start shows them. */
  installResources(file: { path: string; version: string }): Promise<void>
}

const updates = /* @__PURE__ */ registerPlugin<UpdatesPlugin>('Updates', {
  web: async () => (await import('./play/updates')).playedUpdates,
})

/** `path` is that of a download; `version` is the package's name, or its code for resources. */
export const installApp = async (path: string, version: string) =>
  updates.installApp({ path: await keep(path, 'update.apk'), version })

export const installResources = async (path: string, version: string) =>
  updates.installResources({ path: await keep(path, 'resources.zip'), version })

/** Writes a download where the rest of the phone can read it; in pieces, since each travels as one text. */
async function keep(path: string, name: string) {
  if (!Capacitor.isNativePlatform()) return path
  const { Directory, Filesystem } = await import('@capacitor/filesystem')
  const place = { path: name, directory: Directory.Cache }
  const file = await (await fetch(path)).blob()
  const piece = 1_000_000
  await Filesystem.writeFile({ ...place, data: '' })
  for (let from = 0; from < file.size; from += piece)
    await Filesystem.appendFile({ ...place, data: await base64(file.slice(from, from + piece)) })
  return (await Filesystem.getUri(place)).uri
}

function base64(blob: Blob) {
  return new Promise<string>((done, fail) => {
    const reader = new FileReader()
    reader.onload = () => done(String(reader.result).split(',')[1] ?? '')
    reader.onerror = () => fail(reader.error)
    reader.readAsDataURL(blob)
  })
}
