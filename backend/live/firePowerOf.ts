import { balanceOf } from '../records/book'
import type { LiveAccount } from '../records/liveAccounts'
import type { World } from '../records/world'
import { roomsOf } from './roomsOf'

/** What is left of somebody's fire power, in hundredths. */
export function firePowerOf(world: World, { id }: LiveAccount) {
  // What was given earlier is known as soon as the rooms are.
  roomsOf(world)
  return balanceOf(world.book.of(id, 'firePower')).available
}
