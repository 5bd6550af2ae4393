import { readQuery, type Query } from '@/kit'

/** The room that a shared card opens, or a code: that has its query as a whole in `scene`, where it reads `no`. */
export function roomNoOf({ scene, ...query }: Query) {
  const { roomNo, no = '' } = scene ? readQuery(scene) : query
  return roomNo ?? no
}
