import { readCredential, removeCredential, saveCredential } from '@/kit'
import { getStored, setStored } from '../stored'
import { currentUser, type UserInfo } from './user'

/** An account that this phone can switch to. Its password lies in the phone's key store. */
export type SavedAccount = Pick<UserInfo, 'userId' | 'phone' | 'nickname' | 'avatar'>

declare module '../stored' {
  interface Stored {
    accountArray: SavedAccount[]
  }
}

export const mostAccounts = 5

const entryOf = ({ userId, phone, nickname, avatar }: SavedAccount) => ({ userId, phone, nickname, avatar })

/** Those that are saved, the signed-in one first. Passwords of any beyond the fifth are forgotten. */
export function listAccounts(): SavedAccount[] {
  const user = currentUser()
  const saved = getStored('accountArray') || []
  const own = saved.find(({ userId }) => user && userId === user.userId) ?? (user && entryOf(user))
  const others = saved.filter((account) => account !== own)
  const accounts = own ? [own, ...others] : others
  for (const { userId } of accounts.slice(mostAccounts)) forgetPassword(userId)
  setStored('accountArray', accounts.slice(0, mostAccounts))
  return accounts.slice(0, mostAccounts)
}

/** Remembers an account with the password that has just served; an earlier entry gives way. */
export async function saveAccount(user: UserInfo, phone: string, password: string) {
  const account = entryOf({ ...user, phone })
  if (!updateSavedAccount(account)) setStored('accountArray', [...(getStored('accountArray') || []), account])
  await savePassword(user.userId, password)
}

/** He has set another one. */
export async function updateSavedPassword(userId: string, password: string) {
  const saved = getStored('accountArray') || []
  if (saved.some((account) => account.userId === userId)) await savePassword(userId, password)
}

/** Answers whether the account is one of them. */
export function updateSavedAccount(account: SavedAccount) {
  const saved = getStored('accountArray') || []
  const isSaved = saved.some(({ userId }) => userId === account.userId)
  if (isSaved)
    setStored(
      'accountArray',
      saved.map((each) => (each.userId === account.userId ? entryOf(account) : each)),
    )
  return isSaved
}

/** Without its password an account is still known here, but must be signed in to by hand. */
const savePassword = (userId: string, password: string) =>
  saveCredential(userId, password).catch((error: unknown) => console.warn(error))

export const passwordOf = (userId: string) =>
  readCredential(userId).catch((error: unknown) => void console.warn(error))

const forgetPassword = (userId: string) =>
  void removeCredential(userId).catch((error: unknown) => console.warn(error))

export function forgetAccount(userId: string) {
  const saved = getStored('accountArray') || []
  setStored(
    'accountArray',
    saved.filter((account) => account.userId !== userId),
  )
  forgetPassword(userId)
}
