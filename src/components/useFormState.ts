import { reactive, watch } from 'vue'
import { usePageState } from '@/kit'

/** A form that outlives a reload of the app, but for its `secrets`, and goes when its page closes. */
export function useFormState<Form extends object>(name: string, first: Form, secrets: (keyof Form)[] = []) {
  const kept = usePageState<Partial<Form>>(name, {})
  const form = reactive({ ...first, ...kept.value }) as Form
  watch(form, () => {
    const fields = Object.entries(form) as [keyof Form, unknown][]
    kept.value = Object.fromEntries(fields.filter(([field]) => !secrets.includes(field))) as Partial<Form>
  })
  return form
}
