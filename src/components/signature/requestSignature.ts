import { openLazyLayer, type Page } from '@/kit'
import { formatDate } from '@/common/dates'
import type { ApiResponse } from '@/common/reply'
import { serverNow } from '@/common/serverClock'

interface SignatureOptions {
  colours?: boolean
  accept?: (address: string) => ApiResponse<unknown>
}

/**
 * Lets the user sign with a finger. Resolves to the address of the uploaded signature, or to undefined when the user
 * cancels. The pad then opens with the same strokes again.
 *
 *   const signature = await requestSignature(page)
 *
 * `colours` offers black and red ink and a preview. `accept` lets a server check whether the signature is legible. If
 * it is not, the user signs again.
 */
export const requestSignature = (page: Page, { colours = false, accept }: SignatureOptions = {}) =>
  openLazyLayer(page, () => import('./signature-pad.vue'), { colours, accept }, undefined)

/** The date beside a signature, such as "2024-3-5". */
export const signingDate = () => formatDate(serverNow(), 'yyyy-M-d')
