import { readQuery, type Query } from '@/kit'

/**
 * Returns the room number from the query of a shared card or a scanned code. A code has its whole query in `scene`,
 * with the number in `no`.
 */
export function roomNoOf({ scene, ...query }: Query) {
  const { roomNo, no = '' } = scene ? readQuery(scene) : query
  return roomNo ?? no
}
