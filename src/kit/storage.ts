import { Capacitor } from '@capacitor/core'

/**
 * Key-value storage. All values are kept in memory, so that reading is synchronous; they keep their type. A phone may
 * clear the web view's storage, so an app also writes each value to the system's preferences.
 */
const prefix = 'mall.'
const values = new Map<string, unknown>()
const inApp = Capacitor.isNativePlatform()

/** Returns the module instead of the plugin: the plugin's proxy has a `then` and would never resolve. */
const system = () => import('@capacitor/preferences')

/** Writes run one after another, so that a restart reads the latest value. */
let written: Promise<unknown> = Promise.resolve()
function write(change: (system: typeof import('@capacitor/preferences')) => Promise<void>) {
  if (inApp) written = written.then(async () => change(await system())).catch(console.error)
}

/** Reads all stored values. The app waits for this at its start. */
export async function openStorage() {
  values.clear()
  for (let index = 0; index < localStorage.length; index++) {
    const key = localStorage.key(index)
    if (key?.startsWith(prefix)) take(key, localStorage.getItem(key))
  }
  if (!inApp) return
  await written
  const { Preferences } = await system()
  const { keys } = await Preferences.keys()
  await Promise.all(
    keys
      .filter((key) => key.startsWith(prefix))
      .map(async (key) => take(key, (await Preferences.get({ key })).value)),
  )
}

function take(key: string, text: string | null) {
  if (text === null) return
  try {
    values.set(key.slice(prefix.length), JSON.parse(text))
  } catch {
    // Not written by this app.
  }
}

/** Returns a copy of the value, or an empty text for an unknown key. */
export function readStored(key: string): unknown {
  const value = values.get(key)
  return value === undefined ? '' : structuredClone(value)
}

/**
 * Stores a value. When the browser's storage is full, the new value lasts until the app ends, the previous one stays on
 * disk, and the result is false.
 */
export function store(key: string, value: unknown) {
  if (value === undefined) return removeStored(key)
  const text = JSON.stringify(value)
  values.set(key, JSON.parse(text))
  write(({ Preferences }) => Preferences.set({ key: prefix + key, value: text }))
  try {
    localStorage.setItem(prefix + key, text)
    return true
  } catch (error) {
    console.warn(`"${key}" could not be written to the browser's storage`, error)
    return inApp
  }
}

export function removeStored(key: string) {
  values.delete(key)
  localStorage.removeItem(prefix + key)
  write(({ Preferences }) => Preferences.remove({ key: prefix + key }))
  return true
}

export const storedKeys = () => [...values.keys()]
