import { reactive, watch } from 'vue'
import { usePageState } from '@/kit'

/**
 * The state of a form. It survives a reload of the app, except for the fields named in `secrets`, and is dropped when
 * the page closes.
 */
export function useFormState<Form extends object>(name: string, initial: Form, secrets: (keyof Form)[] = []) {
  const pageState = usePageState<Partial<Form>>(name, {})
  const form = reactive({ ...initial, ...pageState.value }) as Form
  watch(form, () => {
    const fields = Object.entries(form) as [keyof Form, unknown][]
    pageState.value = Object.fromEntries(
      fields.filter(([field]) => !secrets.includes(field)),
    ) as Partial<Form>
  })
  return form
}
