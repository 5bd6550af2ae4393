import type { UserInfo } from '../../src/common/signIn/user'
import { picture } from '../pictures'
import type { createShops } from './catalogue/shops'
import { createSignIns } from './signIns'
import { createVouchers, type VoucherKind, type Vouchers } from './vouchers'

/** A person with an account of the mall. */
export interface User {
  /** By which tests and pictures sign in as him. */
  name?: string
  /** What makes him worth signing in as. */
  about?: string
  userId: string
  phone: string
  /** Empty until he sets one: who came here by his phone alone has none. */
  password: string
  nickname: string
  avatar: string
  /** Advertising by other parties: on or off. */
  adManagement: '1' | '0'
  /** Who brought him here, and since when. */
  inviterId?: string
  invitedAt?: number
  /** His identity has been checked. */
  verified?: boolean
  vouchers: Vouchers
  /** What the live portal knows of him as an anchor. */
  anchor?: { accountType: 0 | 1; verifyStatus: number; verifyReason: string }
  /** His accounts with WeChat and Apple, by which he can sign in. */
  weChat?: string
  apple?: string
}

/** Somebody who has been here before, with what is left of his vouchers in fen. */
export type Person = Omit<User, 'vouchers'> & { vouchers: Record<VoucherKind, number> }

/** The agent programme counts its members itself. */
export const memberIdOf = ({ userId }: Pick<User, 'userId'>) => `88${userId}`

/** Accounts of the mall, and who is signed in. Tokens begin with the scheme that the app sends back with them. */
export function createUsers(seeds: Person[], shops: ReturnType<typeof createShops>) {
  const all = seeds.map((person): User => ({ ...person, vouchers: createVouchers(person.vouchers) }))
  const signIns = createSignIns()
  let lastId = 2000
  /** By its id with the push service, a phone gets the messages of who is signed in there. */
  const phones = new Map<string, string | undefined>()

  return {
    all,
    byId: (userId: string) => all.find((user) => user.userId === userId),
    byPhone: (phone: string) => all.find((user) => user.phone === phone),
    /** By what people know of each other: the phone, or either id. */
    named: (word: string) =>
      all.find((user) => [user.phone, user.userId, memberIdOf(user)].includes(word.trim())),
    byToken: signIns.userOf,
    tokensOf: signIns.tokensOf,

    register(phone: string, password: string, inviterId?: string, at = Date.now()) {
      const user: User = {
        userId: String(++lastId),
        phone,
        password,
        nickname: `Tavix用户${phone.slice(-4)}`,
        avatar: picture.avatar('1f423', lastId),
        adManagement: '1',
        inviterId,
        invitedAt: inviterId ? at : undefined,
        vouchers: createVouchers(),
      }
      all.push(user)
      return user
    },
    /** Ends every sign-in with the old one, but for the phone on which it was changed. */
    setPassword(user: User, password: string, here?: string) {
      user.password = password
      signIns.endAllOf(user, here)
    },
    /** The account is gone for good. Its phone may register anew. */
    cancel(user: User) {
      signIns.endAllOf(user)
      all.splice(all.indexOf(user), 1)
    },

    sendPushTo: (registrationId: string, token: string | undefined) => void phones.set(registrationId, token),
    /** Whose messages reach a phone. */
    reachedOn: (registrationId: string) => signIns.userOf(phones.get(registrationId)),

    signIn: (user: User) => signIns.issue(user, 'Bearer '),
    signOut: signIns.end,
    /** Ends every sign-in: each next request is refused. */
    endSignIns: signIns.endAll,

    /** The record that a sign-in answers with. */
    info(user: User, token: string): UserInfo {
      const { userId, phone, nickname, avatar, adManagement } = user
      return { userId, token, phone, nickname, avatar, adManagement, shopId: shops.ofOwner(userId)?.id }
    },
    /** What the app keeps on the phone after a sign-in. */
    storedSignIn(user: User) {
      const token = this.signIn(user)
      return { token, isLogin: true, userInfo: this.info(user, token) }
    },
  }
}
