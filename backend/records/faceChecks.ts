import { dayText } from '../dates'
import type { User } from './users'

const perDay = 5

interface FaceCheck {
  certifyId: string
  user: User
  day: string
  /** How it ended; 1000 is a pass. */
  retCode?: number
}

/** Checks of a face, as the service that compares the faces knows them. Every server that needs one asks here. */
export function createFaceChecks() {
  const all: FaceCheck[] = []
  return {
    /** Allows one and gives its id; nothing when the person has had his tries of the day. */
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
