import { onMounted, reactive, ref } from 'vue'
import { modal, onBackPress, toast, usePage, usePageState } from '@/kit'
import { formatDate } from '@/common/dates'
import { responseOf, isLoginExpired, withRefusal, type ApiEnvelope } from '@/common/reply'
import { pendingKeyOf } from './pendingKeyOf'
import { useSubmit } from './useSubmit'

interface Pending<Input> {
  input: Input
  /** The server's message, once the request has succeeded: the page has not reported it yet. */
  done?: string
  /** When the same request was first sent, if that was before this form was opened. */
  since?: number
}

/**
 * Like `useSubmit`, for money: a request is carried out once, however often it is sent. When its response is lost, the
 * server may have booked it or not. `unsure` then holds the input, and submitting again sends the same request with the
 * same idempotency key. The same input gets the same key even after the page has been closed, and after a refusal that
 * says nothing about the first request, such as a wrong password. A user who has opened the form again in the meantime
 * is told that the earlier request has succeeded, and may send another one. The form survives a reload and is emptied
 * on success.
 *
 * What must not be stored, such as a password, is not part of the input: `send` adds it.
 *
 *   const withdrawal = useSubmitOnce({ money: '' }, (input: { money: number }, key) => api.withdraw(input, key), onDone)
 *   <amount-field v-model="withdrawal.form.money" :unsure="Boolean(withdrawal.unsure)" … />
 *   <submit-button :busy="withdrawal.busy" @click="withdrawal.submit({ money: Number(withdrawal.form.money) })">
 */
export function useSubmitOnce<Form extends Record<string, string>, Input extends object>(
  initial: Form,
  send: (input: Input, idempotencyKey: string) => Promise<ApiEnvelope | undefined>,
  onDone: (input: Input, message: string) => unknown,
  onRefused?: () => unknown,
) {
  const { path } = usePage().route
  const fields = Object.entries(initial).map(([name, value]) => [name, usePageState(name, value)])
  const form: Record<string, string> = reactive(Object.fromEntries(fields))
  const pending = usePageState<Pending<Input>>('pending')
  const openedAt = Date.now()
  /** A response may have been lost before a reload too. */
  const isLost = ref(pending.value !== undefined && pending.value.done === undefined)

  /** One request at a time: further taps do nothing until it has ended. */
  const runAlone = useSubmit((run: () => Promise<unknown>) => run())

  // Leaving before the response arrives would invite the user to submit the same again.
  let isWaiting = false
  onBackPress(() => {
    if (isWaiting) void toast('正在提交，请稍候')
    return isWaiting
  })

  async function submit(newInput: Input): Promise<unknown> {
    const isRepeated = isLost.value
    if (!isRepeated) pending.value = { input: newInput }
    const { input } = pending.value!
    const pendingKey = pendingKeyOf(path, input)
    isWaiting = true
    const reply = await responseOf(withRefusal(send(input, pendingKey.key))).finally(
      () => (isWaiting = false),
    )
    // An expired sign-in says nothing about the request whose response was lost.
    if (!reply || (isRepeated && isLoginExpired(reply.code))) return void (isLost.value = true)
    isLost.value = false
    pendingKey.settle(reply)
    if (reply.success) {
      const { earlier = openedAt } = pendingKey
      const since = !isRepeated && earlier < openedAt ? earlier : undefined
      pending.value = { input, done: reply.message, since }
      return report()
    }
    pending.value = undefined
    void toast(reply.message || '提交失败!', { duration: 2000 })
    return onRefused?.()
  }

  async function report(): Promise<unknown> {
    const { input, done, since } = pending.value ?? {}
    if (!input || done === undefined) return undefined
    if (since && (await wantsAnother(since))) {
      pending.value = undefined
      return submit(input)
    }
    for (const name in form) form[name] = ''
    await onDone(input, done)
    return void (pending.value = undefined)
  }
  // The app may have been reloaded before the success was reported.
  onMounted(() => runAlone(report))

  return {
    form: form as Form,
    submit: (input: Input) => runAlone(() => submit(input)),
    get busy() {
      return runAlone.busy
    },
    get unsure() {
      return isLost.value ? pending.value?.input : undefined
    },
  }
}

const wantsAnother = (since: number) =>
  modal({
    title: '之前的提交已成功',
    content: `您在${formatDate(since, 'MM月dd日 hh:mm')}提交过同样的内容，当时未收到结果。现已确认成功，没有重复提交。`,
    cancelText: '我知道了',
    confirmText: '再提交一笔',
  })
