import { hideToast, modal, type Page } from '@/kit'
import { concernsUser, type Refusal } from '@/common/reply'

/**
 * Shows why a server has refused to return a record that the user may not have yet, such as a bank card, and resolves
 * to whether they want to create it. The refusal itself does not tell whether the record exists.
 */
export async function offerToCreate(page: Page | undefined, { code, message }: Refusal, confirmText: string) {
  if (concernsUser(code)) return false
  // Some requests have already shown the same message.
  hideToast()
  return modal(page, { content: message || '查询失败', confirmText })
}
