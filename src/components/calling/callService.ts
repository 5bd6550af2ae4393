import { callPhone, toast } from '@/kit'
import { ensurePermission } from '../permission/ensurePermission'

/** Calls a shop's customer service. */
export async function callService(number: string | undefined) {
  if (!number) return toast('号码不正确', { mask: true })
  if (await ensurePermission('CALL_PHONE')) await callPhone(number)
}
