import { Capacitor } from '@capacitor/core'

/**
 * Passwords in the phone's key store. A browser has none: there they last until the app is closed, and are never
 * written to its storage.
 */
const inMemory = new Map<string, string>()

const keyStore = async () => (await import('@aparajita/capacitor-secure-storage')).SecureStorage

export async function saveCredential(owner: string, password: string) {
  if (Capacitor.isNativePlatform()) await (await keyStore()).set(owner, password)
  else inMemory.set(owner, password)
}

export async function readCredential(owner: string) {
  if (!Capacitor.isNativePlatform()) return inMemory.get(owner)
  const password = await (await keyStore()).get(owner)
  return typeof password === 'string' ? password : undefined
}

export async function removeCredential(owner: string) {
  if (Capacitor.isNativePlatform()) await (await keyStore()).remove(owner)
  else inMemory.delete(owner)
}
