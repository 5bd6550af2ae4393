import type { User } from './users'

/** That of everybody who has one from the start. */
export const payPassword = '246810'

/** Six digits are soon guessed: so often may somebody be wrong. */
const mostMistakes = 5

/** The six digits that protect people's money at one of the servers. */
export function createPayPasswords() {
  const all = new Map<User, { digits: string; mistakes: number }>()
  return {
    all,
    has: (user: User) => all.has(user),
    set: (user: User, digits: string) => void all.set(user, { digits, mistakes: 0 }),

    /** What is wrong with one, by how it was sent; nothing when it is right. */
    complaint(user: User, isRight: (digits: string) => boolean) {
      const password = all.get(user)
      if (!password) return '请先设置安全密码'
      if (password.mistakes >= mostMistakes) return '安全密码错误次数过多，请重新设置'
      if (isRight(password.digits)) {
        password.mistakes = 0
        return undefined
      }
      password.mistakes++
      return '安全密码错误'
    },
  }
}
