import { onMounted, reactive, ref } from 'vue'
import {
  writeSessionState,
  modal,
  newIdempotencyKey,
  onBackPress,
  readSessionState,
  toast,
  usePageState,
  usePage,
} from '@/kit'
import { formatDate } from '@/common/dates'
import { fingerprintOf } from '@/common/fingerprint'
import { responseOf, isLoginExpired, withRefusal, type ApiEnvelope } from '@/common/reply'
import { currentUser } from '@/common/signIn/user'
import { useSubmit } from './useSubmit'

interface Asked<Wish> {
  wish: Wish
  /** The server's words when it was done: the page has still to tell. */
  done?: string
  /** When it was first asked for, if that was before this form was opened: it is the earlier one that has been done. */
  since?: number
}

/** A wish that the server may have fulfilled. */
interface Doubt {
  key: string
  since: number
}

/**
 * Like `useSubmit`, for money: what is asked for happens once, however often that is done. When the answer is lost,
 * nobody knows whether the server has booked it: `unsure` holds what was asked for then, and asking again finds out,
 * with the same request and key. That holds for the same wish after the page has closed too, and after a refusal that
 * may say nothing about it, such as of a wrong password. Whoever had begun anew is told that it is the earlier one, and
 * may ask for another. What has been typed for it outlives a reload, and goes as soon as it is done: nobody finds a form
 * that would do it again.
 *
 * What must not be kept, such as a password, is no part of the wish: `send` adds it.
 *
 *   const withdrawal = useSubmitOnce({ money: '' }, (wish: { money: number }, key) => api.withdraw(wish, key), onDone)
 *   <amount-field v-model="withdrawal.form.money" :unsure="Boolean(withdrawal.unsure)" … />
 *   <submit-button :busy="withdrawal.busy" @click="withdrawal.ask({ money: Number(withdrawal.form.money) })">
 */
export function useSubmitOnce<Form extends Record<string, string>, Wish extends object>(
  first: Form,
  send: (wish: Wish, idempotencyKey: string) => Promise<ApiEnvelope | undefined>,
  onDone: (wish: Wish, message: string) => unknown,
  onRefused?: () => unknown,
) {
  const { path } = usePage().route
  const fields = Object.entries(first).map(([name, value]) => [name, usePageState(name, value)])
  const form: Record<string, string> = reactive(Object.fromEntries(fields))
  const asked = usePageState<Asked<Wish> | undefined>('asked', undefined)
  const opened = Date.now()
  /** Before a reload an answer may have been lost too. */
  const isLost = ref(asked.value !== undefined && asked.value.done === undefined)

  /** One thing at a time: further taps wait for its end. */
  const alone = useSubmit((run: () => Promise<unknown>) => run())

  /** Who left before the answer might ask for the same once more. */
  let isOnItsWay = false
  onBackPress(() => {
    if (isOnItsWay) void toast('正在提交，请稍候')
    return isOnItsWay
  })

  async function ask(wanted: Wish): Promise<unknown> {
    const isRepeated = isLost.value
    if (!isRepeated) asked.value = { wish: wanted }
    const { wish } = asked.value!
    const place = placeOfDoubt(path, wish)
    const earlier = readSessionState(place) as Doubt | undefined
    const doubt = earlier ?? { key: newIdempotencyKey(), since: Date.now() }
    writeSessionState(place, doubt)
    isOnItsWay = true
    const reply = await responseOf(withRefusal(send(wish, doubt.key))).finally(() => (isOnItsWay = false))
    // Who has to sign in again has not learnt what became of the lost one.
    if (!reply || (isRepeated && isLoginExpired(reply.code))) return void (isLost.value = true)
    isLost.value = false
    if (reply.success || !earlier) writeSessionState(place, undefined)
    if (reply.success) {
      const isOlder = !isRepeated && earlier !== undefined && earlier.since < opened
      asked.value = { wish, done: reply.message, since: isOlder ? earlier.since : undefined }
      return tell()
    }
    asked.value = undefined
    void toast(reply.message || '提交失败!', { duration: 2000 })
    return onRefused?.()
  }

  async function tell(): Promise<unknown> {
    const { wish, done, since } = asked.value ?? {}
    if (!wish || done === undefined) return undefined
    if (since && (await wantsAnother(since))) {
      asked.value = undefined
      return ask(wish)
    }
    for (const name in form) form[name] = ''
    await onDone(wish, done)
    return void (asked.value = undefined)
  }
  // The app was loaded anew before the person could read it.
  onMounted(() => alone(tell))

  return {
    form: form as Form,
    ask: (wish: Wish) => alone(() => ask(wish)),
    get busy() {
      return alone.busy
    },
    get unsure() {
      return isLost.value ? asked.value?.wish : undefined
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

/** Where the doubt about a wish stands for the visit. It tells nothing of what was wished for. */
const placeOfDoubt = (path: string, wish: object) =>
  `key ${fingerprintOf([currentUser()?.userId, path, wish])}`
