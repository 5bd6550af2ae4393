import { showLayer } from '@/kit'
import { formatDate } from '@/common/dates'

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
export const signingDay = () => formatDate(Date.now(), 'yyyy-M-d')
