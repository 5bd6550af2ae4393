import { openLazyLayer } from '@/kit'
import { formatDate } from '@/common/dates'
import type { ApiResponse } from '@/common/reply'

interface SignatureWish {
  colours?: boolean
  accept?: (address: string) => ApiResponse<unknown>
}

/**
 * The person signs with a finger. Gives the address of the sent signature, or nothing when he changes his mind.
 *
 *   const signature = await askSignature()
 *
 * `colours` lets him sign in black or red, and look at his signature first. `accept` asks a server whether it can be
 * read: if not, he signs again.
 */
export const askSignature = ({ colours = false, accept }: SignatureWish = {}) =>
  openLazyLayer(() => import('./signature-pad.vue'), { colours, accept }, undefined)

/** Stands beside a signature: "2024-3-5". */
export const signingDay = () => formatDate(Date.now(), 'yyyy-M-d')
