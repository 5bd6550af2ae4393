import { showLayer } from '@/kit'

/**
 * The person signs with a finger. Gives the address of the sent signature, or nothing when he changes his mind.
 *
 *   const signature = await askSignature()
 */
export const askSignature = () => showLayer(() => import('./signature-pad.vue'), {}, undefined)
