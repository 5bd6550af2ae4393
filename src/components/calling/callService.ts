import { callPhone, toast } from '@/kit'
import { ensurePermission } from '../permission/ensurePermission'

/** Calls a shop's customer service. `missingText` is shown when there is no number. */
export async function callService(number: string | undefined, missingText = '号码不正确') {
  if (!number) return toast(missingText, { mask: true })
  if (await ensurePermission('CALL_PHONE')) await callPhone(number)
}
