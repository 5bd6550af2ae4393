import { Capacitor } from '@capacitor/core'
import { fileNameOf, newFileName, openedFiles, readFile, withFile } from './files'

/**
 * Files that the app keeps across restarts and updates until it removes them: "saved:1700000000000-1-video.mp4". The
 * names are stable, so records can store them; `pathOf` resolves one to a path that can be shown and uploaded.
 */
const mark = 'saved:'
const nameIn = (saved: string) => saved.slice(mark.length)

interface Shelf {
  /** Copies a file of this device. */
  put: (name: string, path: string) => Promise<unknown>
  /** Undefined when the file no longer exists. */
  find: (name: string) => Promise<string | undefined>
  remove: (name: string) => Promise<unknown>
  list: () => Promise<{ name: string; size: number }[]>
}

const shelf = () => (Capacitor.isNativePlatform() ? phoneShelf() : browserShelf)

/** Copies a file to permanent storage and returns its stable name. A file that is already saved keeps its name. */
export async function saveFile(path: string, called = fileNameOf(path)) {
  if (path.startsWith(mark)) return path
  const name = newFileName(called)
  await (await shelf()).put(name, path)
  return mark + name
}

/** Path of a saved file; any other path is returned as it is. Undefined when a saved file no longer exists. */
export const pathOf = async (file: string) =>
  file.startsWith(mark) ? (await shelf()).find(nameIn(file)) : file

/** When the file was saved, in ms since 1970. */
export const savedAt = (saved: string) => parseInt(nameIn(saved))

export async function removeFiles(which: (saved: string) => boolean) {
  const { list, remove } = await shelf()
  const gone = (await list()).filter(({ name }) => which(mark + name))
  // One failure does not stop the others.
  await Promise.allSettled(gone.map(({ name }) => remove(name)))
}

/** In bytes. */
export async function sizeOfFiles(which: (saved: string) => boolean) {
  const files = await (await shelf()).list()
  return files.reduce((total, { name, size }) => total + (which(mark + name) ? size : 0), 0)
}

async function phoneShelf(): Promise<Shelf> {
  const { Directory, Filesystem } = await import('@capacitor/filesystem')
  const directory = Directory.Data
  const folder = 'saved'
  const at = (name: string) => ({ directory, path: `${folder}/${name}` })
  return {
    async put(name, path) {
      // `mkdir` fails when the folder exists.
      await Filesystem.mkdir({ directory, path: folder }).catch(() => {})
      await withFile(path, (from) => Filesystem.copy({ from, to: at(name).path, toDirectory: directory }))
    },
    async find(name) {
      const found = await Filesystem.stat(at(name)).catch(() => undefined)
      return found && Capacitor.convertFileSrc(found.uri)
    },
    remove: (name) => Filesystem.deleteFile(at(name)),
    list: async () =>
      (await Filesystem.readdir({ directory, path: folder }).catch(() => ({ files: [] }))).files,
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

/** IndexedDB reports a full disk only when the transaction ends. */
async function change(work: (store: IDBObjectStore) => unknown) {
  const store = await files('readwrite')
  await new Promise<unknown>((done, fail) => {
    store.transaction.oncomplete = done
    store.transaction.onabort = () => fail(store.transaction.error)
    work(store)
  })
}

/** Object URLs by file name, so that a file's path stays the same while the app runs. */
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
    if (file) {
      const path = URL.createObjectURL(file)
      opened.set(name, path)
      openedFiles.set(path, file)
    }
    return opened.get(name)
  },
  async remove(name) {
    const path = opened.get(name) ?? ''
    URL.revokeObjectURL(path)
    openedFiles.delete(path)
    opened.delete(name)
    await change((store) => store.delete(name))
  },
  async list() {
    const names = (await answerOf((await files()).getAllKeys())).map(String)
    const blobs = (await answerOf((await files()).getAll())) as Blob[]
    return names.map((name, index) => ({ name, size: blobs[index]?.size ?? 0 }))
  },
}
