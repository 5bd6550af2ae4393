import { usePage, wait } from '@/kit'

/**
 * Leaves the page after a delay, so that the user can read a message first. Does nothing when the user has left the
 * page in the meantime.
 *
 *   const leaveLater = useLeaveLater()
 *   if (reply.success) await leaveLater(navigateBack)
 */
export function useLeaveLater() {
  const page = usePage()
  return async (leave: () => unknown, delay = 1000) => {
    await wait(delay)
    if (page.place === 'top') await leave()
  }
}
