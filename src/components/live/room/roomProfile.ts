import { liveAccount } from '@/common/signIn/liveAccount'
import { currentUser } from '@/common/signIn/user'

/**
 * Returns the user as shown in live rooms: the id of the live account, with the name and avatar of the mall account.
 */
export function roomProfile() {
  const account = liveAccount()
  const user = currentUser()
  if (!account || !user) return undefined
  return { id: account.accountId, name: user.nickname.trim(), avatar: user.avatar }
}
