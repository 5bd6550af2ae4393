import { reactive, ref } from 'vue'
import { newKey, toast, useKept } from '@/kit'
import { answerOf, isLoginExpired, type ApiEnvelope } from '@/common/reply'
import { useSubmit } from './useSubmit'

/**
 * Like `useSubmit`, for money: what is asked for happens once, however often that is done. When the answer is lost,
 * nobody knows whether the server has booked it: `unsure` holds what was asked for then, and asking again finds out,
 * with the same request and key. What has been typed for it outlives a reload, and goes as soon as it is done: nobody
 * finds a form that would do it again.
 *
 *   const withdrawal = useSubmitOnce({ money: '' }, (wish: { money: number }, key) => api.withdraw(wish, key), onDone)
 *   <amount-field v-model="withdrawal.form.money" :unsure="Boolean(withdrawal.unsure)" … />
 *   <submit-button :busy="withdrawal.busy" @click="withdrawal.ask({ money: Number(withdrawal.form.money) })">
 */
export function useSubmitOnce<Form extends Record<string, string>, Wish extends object>(
  first: Form,
  send: (wish: Wish, onceKey: string) => Promise<ApiEnvelope | undefined>,
  onDone: (wish: Wish, message: string) => unknown,
  onRefused?: () => unknown,
) {
  const fields = Object.entries(first).map(([name, value]) => [name, useKept(name, value)])
  const form: Record<string, string> = reactive(Object.fromEntries(fields))
  const asked = useKept<{ key: string; wish: Wish } | undefined>('asked', undefined)
  /** Before a reload an answer may have been lost too. */
  const isLost = ref(Boolean(asked.value))
  const ask = useSubmit(async (wanted: Wish) => {
    asked.value ??= { key: newKey(), wish: wanted }
    const { key, wish } = asked.value
    const reply = await answerOf(send(wish, key))
    // Who has to sign in again has not learnt what became of the lost one.
    if (isLost.value && isLoginExpired(reply?.code)) return
    isLost.value = !reply
    if (reply?.success) for (const name in form) form[name] = ''
    if (reply) asked.value = undefined
    if (reply?.success) await onDone(wish, reply.message)
    else if (reply) {
      void toast(reply.message || '提交失败!', { duration: 2000 })
      await onRefused?.()
    }
  })
  return {
    form: form as Form,
    ask,
    get busy() {
      return ask.busy
    },
    get unsure() {
      return isLost.value ? asked.value?.wish : undefined
    },
  }
}
