import { createCipheriv, createDecipheriv } from 'node:crypto'
import type { Settings } from './settings'

/** The servers' side of the cipher shared with the app. */
export function createCipher({ APP_CIPHER_KEY, APP_CIPHER_IV }: Settings) {
  const encrypt = (text: string) => {
    const cipher = createCipheriv('aes-128-cbc', APP_CIPHER_KEY, APP_CIPHER_IV)
    return cipher.update(text, 'utf8', 'base64') + cipher.final('base64')
  }
  return {
    /** Encrypts a whole payload as one text. */
    seal: (value: unknown) => encrypt(JSON.stringify(value)),
    /** Decrypts a field. Returns an empty text when it is not encrypted. */
    open(text: string) {
      try {
        const cipher = createDecipheriv('aes-128-cbc', APP_CIPHER_KEY, APP_CIPHER_IV)
        return cipher.update(text, 'base64', 'utf8') + cipher.final('utf8')
      } catch {
        return ''
      }
    },
    sign(data: Record<string, unknown>) {
      const text = Object.keys(data)
        .sort()
        .filter((key) => data[key] !== null && data[key] !== undefined && data[key] !== '')
        .map((key) => `${key}=${JSON.stringify(data[key]).replace(/^"|"$/g, '').replaceAll('\\', '')}`)
        .join('&')
      return encrypt(text).slice(0, 64)
    },
  }
}
export type Cipher = ReturnType<typeof createCipher>
