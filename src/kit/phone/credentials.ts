import { Capacitor } from '@capacitor/core'

/**
 * Passwords in the phone's key store. A browser has none: there they last until the app is closed, and are never
 * written to its storage.
 */
const inMemory = new Map<string, string>()

/** Returns the module instead of the plugin: the plugin's proxy has a `then` and would never resolve. */
const keyStore = () => import('@aparajita/capacitor-secure-storage')

export async function saveCredential(owner: string, password: string) {
  if (!Capacitor.isNativePlatform()) return void inMemory.set(owner, password)
  const { SecureStorage } = await keyStore()
  await SecureStorage.set(owner, password)
}

export async function readCredential(owner: string) {
  if (!Capacitor.isNativePlatform()) return inMemory.get(owner)
  const { SecureStorage } = await keyStore()
  const password = await SecureStorage.get(owner)
  return typeof password === 'string' ? password : undefined
}

export async function removeCredential(owner: string) {
  if (!Capacitor.isNativePlatform()) return void inMemory.delete(owner)
  const { SecureStorage } = await keyStore()
  await SecureStorage.remove(owner)
}

export async function clearCredentials() {
  const { SecureStorage } = await keyStore()
  await SecureStorage.clear()
}
