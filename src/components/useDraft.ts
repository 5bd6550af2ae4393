import { reactive, watch } from 'vue'
import { usePageState } from '@/kit'
import { currentUser } from '@/common/signIn/user'
import { getStored, setStored } from '@/common/stored'

declare module '@/common/stored' {
  interface Stored {
    /** Unfinished forms, by user id and form name. */
    drafts: Record<string, object | undefined>
  }
}

const keyOf = (name: string) => `${currentUser()?.userId ?? ''}:${name}`
const stored = () => getStored('drafts') || {}

const textsOf = (fields: object) =>
  new Map(Object.entries(fields).map(([name, value]) => [name, JSON.stringify(value)]))

/**
 * Returns a function that merges the fields of a form into its stored draft. Only fields that have changed on this page
 * are replaced, since the same form may be open in another tab.
 */
export function draftMerger<Draft extends object>(fields: () => Draft) {
  let last = textsOf(fields())
  return (draft: Draft | undefined): Draft => {
    const [now, before] = [fields(), last]
    last = textsOf(now)
    const changes = Object.entries(now).filter(([name]) => last.get(name) !== before.get(name))
    return { ...(draft ?? now), ...Object.fromEntries(changes) }
  }
}

interface StoredForm {
  /** Unique among all stored forms. */
  key: string
  /** Stores the form's current state, also after its page has closed. */
  save: () => void
  secrets?: PropertyKey[]
}
const storedForms = new WeakMap<object, StoredForm>()
export const addStoredForm = (form: object, stored: StoredForm) => void storedForms.set(form, stored)

/** How a field of a form is stored. Undefined if it lasts only as long as the page. */
export function storedField(form: object, field: PropertyKey) {
  const stored = storedForms.get(form)
  return stored && !stored.secrets?.includes(field)
    ? { key: `${stored.key} ${String(field)}`, save: stored.save }
    : undefined
}

/**
 * The state of a long form, stored on the phone for each user. It survives interruptions, a killed app and a refused
 * submission. Fields named in `secrets` are not stored permanently: they last as long as the page.
 *
 *   const form = useDraft('factory', { phone: '', idCardNumber: '' }, ['idCardNumber'])
 *   if (reply.success) dropDraft('factory')
 */
export function useDraft<Form extends object>(name: string, initial: Form, secrets: (keyof Form)[] = []) {
  const key = keyOf(name)
  const pageState = usePageState<Partial<Form>>(`draft ${name}`, {})
  const form = reactive({ ...initial, ...stored()[key], ...pageState.value }) as Form
  const pickFields = (isSecret: boolean) =>
    Object.fromEntries(
      Object.entries(form).filter(([field]) => secrets.includes(field as keyof Form) === isSecret),
    )
  const merge = draftMerger(() => pickFields(false))
  const save = () => setStored('drafts', { ...stored(), [key]: merge(stored()[key]) })
  watch(form, () => {
    pageState.value = pickFields(true) as Partial<Form>
    save()
  })
  addStoredForm(form, { key: `drafts ${key}`, save, secrets })
  return form
}

/** Deletes a draft once its form has been submitted. */
export const dropDraft = (name: string) => setStored('drafts', { ...stored(), [keyOf(name)]: undefined })
