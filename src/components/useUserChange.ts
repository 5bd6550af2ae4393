import { onShow } from '@/kit'
import { currentUser } from '@/common/signIn/user'

/**
 * For public pages that also show data of the user, such as likes: calls `reload` when the page shows again after a
 * sign-in or a sign-out. The same user may have signed in again because servers had refused these data.
 */
export function useUserChange(reload: () => unknown) {
  let token = currentUser()?.token
  onShow(() => {
    const previousToken = token
    token = currentUser()?.token
    if (token !== previousToken) void reload()
  })
}
