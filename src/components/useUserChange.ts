import { onShow } from '@/kit'
import { currentUser } from '@/common/signIn/user'

/** A page shows to all what is partly the user's own, such as his likes: it asks again once somebody else is there. */
export function useUserChange(renew: () => unknown) {
  let userId = currentUser()?.userId
  onShow(() => {
    const former = userId
    userId = currentUser()?.userId
    if (userId !== former) void renew()
  })
}
