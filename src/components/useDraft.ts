import { reactive, watch } from 'vue'
import { usePageState } from '@/kit'
import { currentUser } from '@/common/signIn/user'
import { getStored, setStored } from '@/common/stored'

declare module '@/common/stored' {
  interface Stored {
    /** Forms that people have begun, by who fills them in and what for. */
    drafts: Record<string, object | undefined>
  }
}

const keyOf = (name: string) => `${currentUser()?.userId ?? ''}:${name}`
const stored = () => getStored('drafts') || {}

/**
 * A long form. What has been typed outlives a call, a killed app and a refusal; each person finds his own again.
 * Numbers that nobody else may read are named as `secrets`: they stay with the page, and a killed app forgets them.
 *
 *   const form = useDraft('factory', { phone: '', idCardNumber: '' }, ['idCardNumber'])
 *   if (reply.success) dropDraft('factory')
 */
export function useDraft<Form extends object>(name: string, first: Form, secrets: (keyof Form)[] = []) {
  const key = keyOf(name)
  const kept = usePageState<Partial<Form>>(`draft ${name}`, {})
  const form = reactive({ ...first, ...stored()[key], ...kept.value }) as Form
  watch(form, () => {
    const parts = Object.entries(form) as [keyof Form, unknown][]
    const part = (isSecret: boolean) =>
      Object.fromEntries(parts.filter(([field]) => secrets.includes(field) === isSecret))
    kept.value = part(true) as Partial<Form>
    setStored('drafts', { ...stored(), [key]: part(false) })
  })
  return form
}

/** The form has been taken. */
export const dropDraft = (name: string) => setStored('drafts', { ...stored(), [keyOf(name)]: undefined })
