import { Capacitor } from '@capacitor/core'
import { fileNameOf, newFileName, readFile, withFile } from './files'

/**
 * Files that the app keeps until it removes them, over restarts and updates: "saved:1700000000000-1-video.mp4". Their
 * names stay, so that records can hold them; `pathOf` gives the path by which one is shown and sent.
 */
const mark = 'saved:'
const nameIn = (saved: string) => saved.slice(mark.length)

interface Shelf {
  /** Copies a file of this device. */
  put: (name: string, path: string) => Promise<unknown>
  /** Nothing where it is gone. */
  find: (name: string) => Promise<string | undefined>
  remove: (name: string) => Promise<unknown>
  names: () => Promise<string[]>
}

const shelf = () => (Capacitor.isNativePlatform() ? phoneShelf() : browserShelf)

/** Gives the name under which the file is kept from now on; one that is kept already has it. */
export async function saveFile(path: string, called = fileNameOf(path)) {
  if (path.startsWith(mark)) return path
  const name = newFileName(called)
  await (await shelf()).put(name, path)
  return mark + name
}

/** Of a saved file, or of any other, whose path it is already. Nothing where a saved one is gone. */
export const pathOf = async (file: string) =>
  file.startsWith(mark) ? (await shelf()).find(nameIn(file)) : file

/** When it was saved, in ms since 1970. */
export const savedAt = (saved: string) => parseInt(nameIn(saved))

export async function removeFiles(which: (saved: string) => boolean) {
  const { names, remove } = await shelf()
  const gone = (await names()).filter((name) => which(mark + name))
  // One that cannot be removed stays; the others go.
  await Promise.allSettled(gone.map(remove))
}

async function phoneShelf(): Promise<Shelf> {
  const { Directory, Filesystem } = await import('@capacitor/filesystem')
  const directory = Directory.Data
  const folder = 'saved'
  const at = (name: string) => ({ directory, path: `${folder}/${name}` })
  return {
    async put(name, path) {
      // It fails where the folder is there already.
      await Filesystem.mkdir({ directory, path: folder }).catch(() => {})
      await withFile(path, (from) => Filesystem.copy({ from, to: at(name).path, toDirectory: directory }))
    },
    async find(name) {
      const found = await Filesystem.stat(at(name)).catch(() => undefined)
      return found && Capacitor.convertFileSrc(found.uri)
    },
    remove: (name) => Filesystem.deleteFile(at(name)),
    async names() {
      const { files } = await Filesystem.readdir({ directory, path: folder }).catch(() => ({ files: [] }))
      return files.map(({ name }) => name)
    },
  }
}

const answerOf = <Answer>(request: IDBRequest<Answer>) =>
  new Promise<Answer>((done, fail) => {
    request.onsuccess = () => done(request.result)
    request.onerror = () => fail(request.error)
  })

let database: Promise<IDBDatabase> | undefined
async function files(mode: IDBTransactionMode = 'readonly') {
  if (!database) {
    const opening = indexedDB.open('files')
    opening.onupgradeneeded = () => opening.result.createObjectStore('files')
    database = answerOf(opening)
  }
  return (await database).transaction('files', mode).objectStore('files')
}

/** A full phone says so only at the end. */
async function change(work: (store: IDBObjectStore) => unknown) {
  const store = await files('readwrite')
  await new Promise<unknown>((done, fail) => {
    store.transaction.oncomplete = done
    store.transaction.onabort = () => fail(store.transaction.error)
    work(store)
  })
}

/** Paths of files that have been asked for: each stays the same as long as the app runs. */
const opened = new Map<string, string>()

const browserShelf: Shelf = {
  async put(name, path) {
    const file = await readFile(path)
    await change((store) => store.put(file, name))
  },
  async find(name) {
    const file = opened.has(name)
      ? undefined
      : ((await answerOf((await files()).get(name))) as Blob | undefined)
    if (file) opened.set(name, URL.createObjectURL(file))
    return opened.get(name)
  },
  async remove(name) {
    URL.revokeObjectURL(opened.get(name) ?? '')
    opened.delete(name)
    await change((store) => store.delete(name))
  },
  names: async () => (await answerOf((await files()).getAllKeys())).map(String),
}
