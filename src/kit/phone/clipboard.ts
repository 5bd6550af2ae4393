import { Capacitor } from '@capacitor/core'
import { simulatedPhone, setSimulatedPhone } from './simulated/phone'

/** Puts a text on the clipboard; answers whether it stands there. */
export async function copyText(text: string) {
  try {
    if (Capacitor.isNativePlatform()) {
      const { Clipboard } = await import('@capacitor/clipboard')
      await Clipboard.write({ string: text })
    } else {
      setSimulatedPhone({ clipboard: text })
      await navigator.clipboard.writeText(text)
    }
    return true
  } catch {
    return copyByHand(text)
  }
}

/** For browsers that keep the clipboard from pages without a certificate. */
function copyByHand(text: string) {
  const field = document.createElement('textarea')
  field.value = text
  document.body.append(field)
  field.select()
  const copied = document.execCommand('copy')
  field.remove()
  return copied
}

/**
 * The text on the clipboard. A browser asks the person before a page may read it, which is too much for a look at
 * the app's start: there it gives what has been copied in this app, unless reading is allowed already.
 */
export async function readClipboard() {
  if (Capacitor.isNativePlatform()) {
    const { Clipboard } = await import('@capacitor/clipboard')
    // The plugin fails where nothing has been copied.
    return (await Clipboard.read().catch(() => ({ value: '' }))).value
  }
  try {
    // TypeScript's list of permissions lacks this one.
    const { state } = await navigator.permissions.query({ name: 'clipboard-read' as PermissionName })
    if (state === 'granted') return await navigator.clipboard.readText()
  } catch {
    // The browser knows no such permission.
  }
  return simulatedPhone().clipboard
}
