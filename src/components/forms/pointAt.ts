import { toast, topPage } from '@/kit'

/**
 * Says what is wrong with a form, brings the field into view and marks it: the one whose row has `data-field`.
 *
 *   <van-field data-field="phone" …
 *   if (!form.phone) return pointAt('phone', '请填写联系电话')
 */
export function pointAt(field: string, complaint: string) {
  void toast(complaint)
  // Pages below may have a field of the same name.
  const row = document.querySelector(`[data-page="${topPage()?.id}"] [data-field="${field}"]`)
  row?.scrollIntoView({ behavior: 'smooth', block: 'nearest' })
  row?.animate([{ backgroundColor: 'var(--wrong-tint)', offset: 0 }], { duration: 2000, easing: 'ease-in' })
}
