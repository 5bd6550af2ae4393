import { toast, topPage } from '@/kit'

/**
 * Shows what is wrong with a form, then scrolls to the field and highlights it. The field is found by its `data-field`
 * attribute.
 *
 *     <text-field data-field="phone" …
 *     if (!form.phone) return pointAt('phone', '请填写联系电话')
 */
export function pointAt(field: string, complaint: string) {
  void toast(complaint)
  // Other pages in the stack may have a field of the same name.
  const row = document.querySelector(`[data-page="${topPage()?.id}"] [data-field="${field}"]`)
  row?.scrollIntoView({ behavior: 'smooth', block: 'nearest' })
  row?.animate([{ backgroundColor: 'var(--wrong-tint)', offset: 0 }], { duration: 2000, easing: 'ease-in' })
}
