import { actionSheet, callPhone, topPage } from '@/kit'

/** Shows a phone number with a button that calls it. */
export async function offerCall(phone: string | undefined) {
  const chosen = await actionSheet(topPage(), ['呼叫'], `联系电话 ${phone || '--'}`)
  if (chosen !== undefined && phone) await callPhone(phone)
}
