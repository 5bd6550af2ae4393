import { blockTaps, topPage } from '@/kit'

/**
 * For lists whose rows reload while the user reads them. When rows move, taps are ignored for a moment: they were meant
 * for the rows that have been there.
 *
 *     const guardTaps = useTapGuard()
 *     guardTaps(idsBefore, idsAfter)
 */
export function useTapGuard() {
  const page = topPage()
  return (before: unknown[], after: unknown[]) => {
    if (topPage() === page && before.some((id, place) => id !== after[place])) blockTaps()
  }
}
