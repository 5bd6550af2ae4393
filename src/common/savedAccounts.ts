import { saveCredential } from '@/kit'
import { getStored, setStored } from './stored'
import type { UserInfo } from './user'

/** An account that this phone can switch to. Its password lies in the phone's key store. */
export type SavedAccount = Pick<UserInfo, 'userId' | 'phone' | 'nickname' | 'avatar'>

declare module './stored' {
  interface Stored {
    accountArray: SavedAccount[]
  }
}

/** Remembers an account with the password that has just served; an earlier entry gives way. */
export async function saveAccount({ userId, nickname, avatar }: UserInfo, phone: string, password: string) {
  const account = { userId, phone, nickname, avatar }
  const saved = getStored('accountArray') || []
  const known = saved.some((each) => each.userId === userId)
  setStored(
    'accountArray',
    known ? saved.map((each) => (each.userId === userId ? account : each)) : [...saved, account],
  )
  // Without its password the account is still known here, but must be signed in to by hand.
  await saveCredential(userId, password).catch((error: unknown) => console.warn(error))
}
