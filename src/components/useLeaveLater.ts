import { pageUncovered, usePage, wait } from '@/kit'

/**
 * Leaves the page after a delay, so that the user can read a message first. When they have opened another page in the
 * meantime, this one is left once they are back.
 *
 *   const leaveLater = useLeaveLater()
 *   if (reply.success) await leaveLater(navigateBack)
 */
export function useLeaveLater() {
  const page = usePage()
  return async (leave: () => unknown, delay = 1000) => {
    if (delay) await wait(delay)
    await pageUncovered(page)
    if (page.place === 'top') await leave()
  }
}
