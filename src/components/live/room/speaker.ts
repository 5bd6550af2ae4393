import { liveAccount } from '@/common/signIn/liveAccount'
import { currentUser } from '@/common/signIn/user'

/** How rooms know the user: by the id of his live account, with his name and picture of the mall. */
export function speaker() {
  const account = liveAccount()
  const user = currentUser()
  if (!account || !user) return undefined
  return { id: account.accountId, name: user.nickname.trim(), avatar: user.avatar }
}
