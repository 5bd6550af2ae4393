import { reactive, watch } from 'vue'
import { usePageState } from '@/kit'

/**
 * The state of a form. It survives a reload of the app, except for the fields named in `secrets`, and is dropped when
 * the page closes.
 */
export function useFormState<Form extends object>(name: string, first: Form, secrets: (keyof Form)[] = []) {
  const kept = usePageState<Partial<Form>>(name, {})
  const form = reactive({ ...first, ...kept.value }) as Form
  watch(form, () => {
    const fields = Object.entries(form) as [keyof Form, unknown][]
    kept.value = Object.fromEntries(fields.filter(([field]) => !secrets.includes(field))) as Partial<Form>
  })
  return form
}
