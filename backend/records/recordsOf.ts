import type { World } from './world'

type PassTime = (now: number) => void

/** Callbacks of the areas in use that let time pass. */
const passing = new WeakMap<World, PassTime[]>()

/**
 * Defines the records of one area. They are created from their seeds on first use, once per world.
 *
 *   export const membersOf = recordsOf((world) => createMembers(world))
 *   agent.post('/member/fans', signedIn, (c) => ok(c, membersOf(c.var.world).fansOf(c.var.user)))
 *
 * `passTime` applies what happens automatically, before each later response. Seeded ledger entries exist only from then
 * on, so an area must access its records before it reads its wallets.
 */
export function recordsOf<Records>(
  create: (world: World) => Records,
  passTime?: (records: Records, now: number) => void,
) {
  const made = new WeakMap<World, { records: Records }>()
  return (world: World) => {
    const existing = made.get(world)
    if (existing) return existing.records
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
