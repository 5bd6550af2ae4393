import { onShow } from '@/kit'
import { currentUser } from '@/common/signIn/user'

/**
 * For public pages that also show data of the user, such as likes: calls `reload` when the page shows again after a
 * different user has signed in, or the user has signed out.
 */
export function useUserChange(reload: () => unknown) {
  let userId = currentUser()?.userId
  onShow(() => {
    const previousId = userId
    userId = currentUser()?.userId
    if (userId !== previousId) void reload()
  })
}
