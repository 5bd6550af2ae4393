import { getStored } from '../stored'

/** An account as the live and short-video portal shows it. */
export interface LiveAccountInfo {
  accountId: string
  accountName: string
  accountAvatar: string
  /** 1: an approved anchor. */
  accountType?: number
  /** Origin of the account. */
  source?: number
  /** Only in the user's own account. */
  phone?: string
}

/** The portal's account of a user of the mall. */
export interface LiveAccount {
  /** The portal's bearer token. */
  accessToken: string
  userId: string
  kelvoUserId?: string
  phone: string
  accountId: string
  accountName: string
  accountAvatar: string
  accountInfo?: LiveAccountInfo
}

/** The signed-in user. A non-empty `userId` means signed in. */
export interface UserInfo {
  userId: string
  token: string
  phone: string
  nickname: string
  avatar: string
  shopId?: string
  /** Third-party advertising: "1" on, "0" off. */
  adManagement: '1' | '0'
  dream?: LiveAccount
}

declare module '../stored' {
  interface Stored {
    userInfo: UserInfo
  }
}

/** The signed-in user, if there is one. */
export const currentUser = (): UserInfo | undefined => getStored('userInfo') || undefined

export const isSignedIn = () => Boolean(currentUser()?.userId)
