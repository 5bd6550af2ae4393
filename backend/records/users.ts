import type { UserInfo } from '../../src/common/user'

/** A person with an account of the mall. */
export interface User {
  /** By which tests and pictures sign in as him. */
  name?: string
  userId: string
  phone: string
  password: string
  nickname: string
  avatar: string
}

/** Accounts and who is signed in. Tokens begin with the scheme that the app sends back with them. */

export function createUsers(seeds: User[]) {
  const all = [...seeds]
  const tokens = new Map<string, User>()
  return {
    all,
    byToken: (token: string | undefined) => tokens.get(token ?? ''),
    signIn(user: User) {
      const token = `Bearer ${crypto.randomUUID().replaceAll('-', '')}`
      tokens.set(token, user)
      return token
    },
    /** What the app keeps on the phone after a sign-in. */
    storedSignIn(user: User) {
      const token = this.signIn(user)
      const { userId, phone, nickname, avatar } = user
      return { token, isLogin: true, userInfo: { userId, token, phone, nickname, avatar } satisfies UserInfo }
    },
    signOut: (token: string | undefined) => void tokens.delete(token ?? ''),
    /** Ends every sign-in: each next request is refused. */
    endSignIns: () => tokens.clear(),
  }
}
