import { onShow } from '@/kit'
import { getStored } from '@/common/stored'

const currentUser = () => (getStored('userInfo') || undefined)?.userId

/** A page shows to all what is partly the user's own, such as his likes: it asks again once somebody else is there. */
export function useOtherUser(renew: () => unknown) {
  let userId = currentUser()
  onShow(() => {
    const former = userId
    userId = currentUser()
    if (userId !== former) void renew()
  })
}
