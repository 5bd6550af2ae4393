import { balanceOf } from '../records/book'
import type { LiveAccount } from '../records/liveAccounts'
import type { World } from '../records/world'
import { roomsOf } from './roomsOf'

/** Returns an account's balance of fire power, in hundredths. */
export function firePowerOf(world: World, { id }: LiveAccount) {
  // Creating the rooms also writes their earlier gifts to the book.
  roomsOf(world)
  return balanceOf(world.book.of(id, 'firePower')).available
}
