import { callPhone, toast } from '@/kit'
import { askPermission } from '../permission/askPermission'

/** Calls a shop's customer service. */
export async function callService(number: string | undefined) {
  if (!number) return toast('号码不正确', { mask: true })
  if (await askPermission('CALL_PHONE')) await callPhone(number)
}
