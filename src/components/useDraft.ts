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
  watch(form, () => {
    const fields = Object.entries(form) as [keyof Form, unknown][]
    const pickFields = (isSecret: boolean) =>
      Object.fromEntries(fields.filter(([field]) => secrets.includes(field) === isSecret))
    pageState.value = pickFields(true) as Partial<Form>
    setStored('drafts', { ...stored(), [key]: pickFields(false) })
  })
  return form
}

/** Deletes a draft once its form has been submitted. */
export const dropDraft = (name: string) => setStored('drafts', { ...stored(), [keyOf(name)]: undefined })
