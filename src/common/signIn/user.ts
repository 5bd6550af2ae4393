import { getStored } from '../stored'

/** What the live and short-video portal shows of one of its accounts. */
export interface LiveAccountInfo {
  accountId: string
  accountName: string
  accountAvatar: string
  /** 1: an approved anchor. */
  accountType?: number
  /** Where the account comes from. */
  source?: number
  /** Only in the user's own. */
  phone?: string
}

/** The account of the portal that belongs to a user of the mall. */
export interface LiveAccount {
  /** Bearer token of the portal. */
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
  /** Advertising by other parties: "1" on, "0" off. */
  adManagement: '1' | '0'
  dream?: LiveAccount
}

/** Who is signed in, as the phone keeps him. */
export const currentUser = (): UserInfo | undefined => getStored('userInfo') || undefined
