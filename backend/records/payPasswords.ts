import type { User } from './users'

/** The initial payment password of all seeded users. */
export const payPassword = '246810'

/** Wrong attempts before the password is locked, since six digits are easy to guess. */
const maxMistakes = 5

/** The six-digit payment passwords at one of the servers. */
export function createPayPasswords() {
  const all = new Map<User, { digits: string; mistakes: number }>()
  return {
    all,
    has: (user: User) => all.has(user),
    set: (user: User, digits: string) => void all.set(user, { digits, mistakes: 0 }),

    /** Checks a password, whose encoding depends on the server. Returns the reason when it is wrong. */
    complaint(user: User, isRight: (digits: string) => boolean) {
      const password = all.get(user)
      if (!password) return '请先设置安全密码'
      if (password.mistakes >= maxMistakes) return '安全密码错误次数过多，请重新设置'
      if (isRight(password.digits)) {
        password.mistakes = 0
        return undefined
      }
      password.mistakes++
      return '安全密码错误'
    },
  }
}
