import { midnight } from '../../src/common/dates'
import { orderStates } from '../../src/common/orders/states'
import { day, dayText } from '../dates'
import { linesOf, paidFor } from '../records/order'
import { recordsOf } from '../records/recordsOf'
import type { User } from '../records/users'
import type { World } from '../records/world'

/**
 * The agent programme: who has invited whom, and the results. Everything is derived from users and orders, so that all
 * pages agree. Only the levels are stored, since members are never demoted.
 */
function createMembers({ users, orders }: World) {
  const levels = new Map<User, { level: Level; since: number }>()
  const store = users.byId('1003')
  if (store) levels.set(store, { level: 2, since: Date.now() - 200 * day })
  const levelOf = (user: User): Level => levels.get(user)?.level ?? 0
  const fansOf = (user: User) => users.all.filter(({ inviterId }) => inviterId === user.userId)

  /** A user's spending in a cycle, without refunded goods, in fen. */
  const spentBy = (user: User, cycle = cycleAt(Date.now())) =>
    orders
      .of(user)
      .filter(({ isPurchase, paidAt = 0 }) => !isPurchase && paidAt >= cycle.from && paidAt < cycle.to)
      .flatMap(linesOf)
      .filter((line) => line.state !== orderStates.refunded)
      .reduce((sum, line) => sum + paidFor([line]).cash, 0)
  const isReached = (user: User, cycle?: Cycle) => spentBy(user, cycle) >= standard

  /** Direct members who count towards the next level: those who have reached the same level. */
  const helpersOf = (user: User) => {
    const level = Math.min(Math.max(levelOf(user), 1), 2)
    return fansOf(user).filter((fan) => levelOf(fan) >= level)
  }

  function promote(user: User, at = Date.now()) {
    levels.set(user, { level: Math.min(levelOf(user) + 1, 3) as Level, since: at })
  }

  function rises(user: User, at: number) {
    const level = levelOf(user)
    if (level === 3 || !isReached(user, cycleAt(at))) return false
    if (level > 0 && helpersOf(user).length < neededHelpers) return false
    promote(user, at)
    return true
  }

  const members = {
    levelOf,
    /** When the user reached the current level. */
    levelSince: (user: User) => levels.get(user)?.since,
    promote,
    fansOf,
    spentBy,
    isReached,
    helpersOf,
    /** Spending of the direct members in a cycle. */
    spentByFansOf: (user: User, cycle?: Cycle) =>
      fansOf(user).reduce((sum, fan) => sum + spentBy(fan, cycle), 0),
    /** All cycles since the first fan joined, newest first. */
    cyclesOf(user: User, now = Date.now()) {
      const first = Math.min(now, ...fansOf(user).map(({ invitedAt = now }) => invitedAt))
      const cycles = [cycleAt(now)]
      while (cycles.at(-1)!.from > first) cycles.push(cycleAt(cycles.at(-1)!.from - 1))
      return cycles
    },
    /** Promotes all members who have met the conditions of the next level, and then those who benefit from that. */
    rise(at = Date.now()) {
      while (users.all.some((user) => rises(user, at)));
    },
  }
  for (const at of orders.all.map(({ paidAt = 0 }) => paidAt).sort((a, b) => a - b)) if (at) members.rise(at)
  return members
}

export const membersOf = recordsOf(createMembers, (members, now) => members.rise(now))

/** 1 community manager, 2 franchise store, 3 partner; 0 for all other users. */
type Level = 0 | 1 | 2 | 3

/** Spending required per cycle, in fen. */
const standard = 10_000
/** Direct members of the same level needed to reach the next level. */
const neededHelpers = 6

export interface Cycle {
  from: number
  to: number
}
const length = 30 * day
/** The current cycle started twenty days before the stand-in. */
const firstCycle = midnight(Date.now(), -20)

export function cycleAt(time: number): Cycle {
  const from = firstCycle + Math.floor((time - firstCycle) / length) * length
  return { from, to: from + length }
}
export const cycleText = ({ from, to }: Cycle) => `${dayText(from)}至${dayText(to - 1)}`
