import { onScopeDispose, watch } from 'vue'
import { hasPrivacyConsent, frontmost, usePage } from '@/kit'

type Open = () => Promise<unknown>
export type ShowPopup = (name: string, open: Open) => void

/**
 * Shows the popups of the home tab one at a time, while the page is visible and nothing else covers it, such as the
 * update dialog. Guests see no popups.
 */
export function usePopupQueue(): ShowPopup {
  const page = usePage()
  const waiting = new Map<string, Open>()
  let shown: string | undefined
  let closed = false
  onScopeDispose(() => (closed = true))

  async function next() {
    const [first] = waiting
    if (!first || shown || closed || frontmost.value !== page || !hasPrivacyConsent()) return
    const [name, open] = first
    waiting.delete(name)
    shown = name
    try {
      await open()
    } finally {
      shown = undefined
      void next()
    }
  }
  watch([hasPrivacyConsent, frontmost], next)

  return (name, open) => {
    if (name === shown) return
    waiting.set(name, open)
    void next()
  }
}
