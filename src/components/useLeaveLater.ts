import { usePage } from '@/kit'

/**
 * Changes the page when a text has been read. Whoever has left by himself meanwhile stays where he is.
 *
 *   const leaveLater = useLeaveLater()
 *   if (reply.success) await leaveLater(navigateBack)
 */
export function useLeaveLater() {
  const page = usePage()
  return async (leave: () => unknown, delay = 1000) => {
    await new Promise((done) => setTimeout(done, delay))
    if (page.place === 'top') await leave()
  }
}
