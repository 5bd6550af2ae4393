import { onShow, usePage } from '@/kit'

type Open = () => Promise<unknown>
export type ShowPopup = (name: string, open: Open) => void

/** Several popups may want to greet at once: they come one after the other, and only while somebody sees the page. */
export function usePopupTurns(): ShowPopup {
  const page = usePage()
  const waiting = new Map<string, Open>()
  let shown: string | undefined

  async function next() {
    const [first] = waiting
    if (!first || shown || page.place !== 'top') return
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
  onShow(next)

  return (name, open) => {
    if (name === shown) return
    waiting.set(name, open)
    void next()
  }
}
