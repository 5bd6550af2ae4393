import { wait } from '@/kit'
import { responseOf } from '@/common/reply'
import type { Services } from '@/common/services'
import { orderRecords, type OrderRecordKind } from './orderRecords'

const attempts = 3

/**
 * Returns the amount due of an order that has just been placed at the mall. New orders appear in the records with a
 * delay. Resolves to `undefined` when the amount remains unknown: payment services show it too.
 */
export async function mallOrderDue(services: Services, ordernum: string, kind: OrderRecordKind) {
  const { readDue, find } = orderRecords(services)[kind]
  if (!readDue || !find) return undefined
  for (let attempt = 1; attempt <= attempts; attempt++) {
    const id = await responseOf(find(ordernum))
    const due = id === undefined ? undefined : await responseOf(readDue(id))
    if (Number(due)) return due
    if (attempt < attempts) await wait(1000)
  }
  return undefined
}
