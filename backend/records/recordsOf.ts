import type { World } from './world'

type PassTime = (now: number) => void

/** What passing time does in the areas that a world has been asked for. */
const passing = new WeakMap<World, PassTime[]>()

/**
 * The records of one area, beside its answers: made from their seeds when first asked for, once in each world.
 *
 *   export const membersOf = recordsOf((world) => createMembers(world))
 *   agent.post('/member/fans', signedIn, (c) => ok(c, membersOf(c.var.world).fansOf(c.var.user)))
 *
 * `passTime` does what comes about by itself, before each answer that follows. What the seeds write in the book is there
 * only from then on: an area asks for its records before it reads its wallets.
 */
export function recordsOf<Records>(
  create: (world: World) => Records,
  passTime?: (records: Records, now: number) => void,
) {
  const made = new WeakMap<World, { records: Records }>()
  return (world: World) => {
    const known = made.get(world)
    if (known) return known.records
    const records = create(world)
    made.set(world, { records })
    if (passTime) {
      passTime(records, Date.now())
      passing.set(world, [...(passing.get(world) ?? []), (now) => passTime(records, now)])
    }
    return records
  }
}

export const passTimeInAreas = (world: World, now: number) =>
  passing.get(world)?.forEach((passTime) => passTime(now))
