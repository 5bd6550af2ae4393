import { Capacitor } from '@capacitor/core'

/**
 * Key-value storage. Everything is in memory from the start on, so that reading needs no waiting; values keep
 * their type. In an app the phone may clear the web view's storage, so each value is also kept by the system.
 */
const prefix = 'mall.'
const values = new Map<string, unknown>()
const inApp = Capacitor.isNativePlatform()

/** The module and not its plugin, which answers to `then` and so would never come out of a promise. */
const system = () => import('@capacitor/preferences')

/** The system writes one value after another, so that a restart reads what was stored last. */
let written: Promise<unknown> = Promise.resolve()
function write(change: (system: typeof import('@capacitor/preferences')) => Promise<void>) {
  if (inApp) written = written.then(async () => change(await system())).catch(console.error)
}

/** Reads all that is stored; the app waits for it before anything else. */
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
    // Not written by this app: left alone.
  }
}

/** An absent key reads as the empty text. A record comes as a copy: changing it changes nothing stored. */
export function readStored(key: string): unknown {
  const value = values.get(key)
  return value === undefined ? '' : structuredClone(value)
}

/**
 * Keeps a value. When the browser's storage is full the former value stays written, the new one holds until the
 * app ends, and the answer is false.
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
