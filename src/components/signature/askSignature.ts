import { showLayer } from '@/kit'

/**
 * The person signs with a finger. Gives the address of the sent signature, or nothing when he changes his mind.
 *
 *   const signature = await askSignature()
 *
 * `colours` lets him sign in black or red, and look at his signature first.
 */
export const askSignature = ({ colours = false } = {}) =>
  showLayer(() => import('./signature-pad.vue'), { colours }, undefined)

/** Stands beside a signature: "2024-3-5". */
export function signingDay() {
  const now = new Date()
  return [now.getFullYear(), now.getMonth() + 1, now.getDate()].join('-')
}
