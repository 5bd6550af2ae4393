import { dayText } from '../dates'
import type { User } from './users'

const perDay = 5

interface FaceCheck {
  certifyId: string
  user: User
  day: string
  /** Result code; 1000 means passed. */
  retCode?: number
}

/** The face-check service, shared by all servers that need one. */
export function createFaceChecks() {
  const all: FaceCheck[] = []
  return {
    /** Starts a check and returns its id; undefined when the user has reached the daily limit. */
    start(user: User) {
      const day = dayText(Date.now())
      if (all.filter((check) => check.user === user && check.day === day).length >= perDay) return undefined
      const check = { certifyId: crypto.randomUUID(), user, day }
      all.push(check)
      return check.certifyId
    },
    end(certifyId: string, retCode: number) {
      const check = all.find((each) => each.certifyId === certifyId)
      if (check) check.retCode ??= retCode
    },
    hasPassed: (user: User, certifyId: string | undefined) =>
      all.some((check) => check.certifyId === certifyId && check.user === user && check.retCode === 1000),
  }
}
