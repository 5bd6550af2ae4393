import { liveAccount } from '@/common/signIn/liveAccount'
import { currentUser } from '@/common/signIn/user'

/**
 * Returns the user as shown in live rooms: the id of the live account, with the name and avatar of the mall account.
 * Users without these in the mall are shown as at the portal.
 */
export function roomProfile() {
  const account = liveAccount()
  const user = currentUser()
  if (!account || !user) return undefined
  const { accountId: id, accountName, accountAvatar } = account
  // The mall may leave out both fields.
  const { nickname, avatar } = user as Partial<typeof user>
  return { id, name: nickname?.trim() || accountName, avatar: avatar || accountAvatar }
}
