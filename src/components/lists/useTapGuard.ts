import { inject } from 'vue'
import { blockTaps, pageKey } from '@/kit'

/**
 * For lists whose rows reload while the user reads them. When rows move, taps are ignored for a moment: they were meant
 * for the previous rows.
 *
 *     const guardTaps = useTapGuard()
 *     guardTaps(idsBefore, idsAfter)
 */
export function useTapGuard() {
  const page = inject(pageKey, undefined)
  return (before: unknown[], after: unknown[]) => {
    if (page?.place === 'top' && before.some((id, place) => id !== after[place])) blockTaps()
  }
}
