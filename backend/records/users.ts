import type { UserInfo } from '../../src/common/signIn/user'
import { picture } from '../pictures'
import type { createShops } from './catalogue/shops'
import { createSignIns } from './signIns'
import { createVouchers, type VoucherKind, type Vouchers } from './vouchers'

/** A registered user of the mall. */
export interface User {
  /** Name with which tests and screenshots sign in. */
  name?: string
  /** Description of a seeded user. */
  about?: string
  userId: string
  phone: string
  /** Empty for users who registered by an SMS code or through another service, until they set one. */
  password: string
  nickname: string
  avatar: string
  /** Third-party advertising: on or off. */
  adManagement: '1' | '0'
  /** The inviter, and the time of the invitation. */
  inviterId?: string
  invitedAt?: number
  /** Whether the identity has been verified. */
  verified?: boolean
  vouchers: Vouchers
  /** The user's application as an anchor at the live portal. */
  anchor?: { accountType: 0 | 1; verifyStatus: number; verifyReason: string }
  /** Linked WeChat and Apple accounts for signing in. */
  weChat?: string
  apple?: string
}

/** A seeded user with the remaining vouchers in fen. */
export type Person = Omit<User, 'vouchers'> & { vouchers: Record<VoucherKind, number> }

/** The agent programme has its own member ids. */
export const memberIdOf = ({ userId }: Pick<User, 'userId'>) => `88${userId}`

/** The mall's accounts and sign-ins. Tokens include the authorization scheme. */
export function createUsers(seeds: Person[], shops: ReturnType<typeof createShops>) {
  const all = seeds.map((person): User => ({ ...person, vouchers: createVouchers(person.vouchers) }))
  const signIns = createSignIns()
  let lastId = 2000
  /** Access tokens by push registration id, since a phone receives the messages of its signed-in user. */
  const phones = new Map<string, string | undefined>()

  return {
    all,
    byId: (userId: string) => all.find((user) => user.userId === userId),
    byPhone: (phone: string) => all.find((user) => user.phone === phone),
    /** Finds a user by phone number, user id or member id. */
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
    /** Ends all sign-ins except the one on the phone that changed the password. */
    setPassword(user: User, password: string, here?: string) {
      user.password = password
      signIns.endAllOf(user, here)
    },
    /** Deletes the account. The phone number can register again. */
    cancel(user: User) {
      signIns.endAllOf(user)
      all.splice(all.indexOf(user), 1)
    },

    registerPhone: (registrationId: string, token: string | undefined) =>
      void phones.set(registrationId, token),
    /** The user whose push messages a phone receives. */
    reachedOn: (registrationId: string) => signIns.userOf(phones.get(registrationId)),

    signIn: (user: User) => signIns.issue(user, 'Bearer '),
    signOut: signIns.end,
    /** Ends every sign-in, so that each following request is refused. */
    endSignIns: signIns.endAll,

    /** The response to a sign-in. */
    info(user: User, token: string): UserInfo {
      const { userId, phone, nickname, avatar, adManagement } = user
      return { userId, token, phone, nickname, avatar, adManagement, shopId: shops.ofOwner(userId)?.id }
    },
    /** What the app stores on the phone after a sign-in. */
    storedSignIn(user: User) {
      const token = this.signIn(user)
      return { token, isLogin: true, userInfo: this.info(user, token) }
    },
  }
}
