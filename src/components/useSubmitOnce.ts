import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'
import { onMounted, reactive, ref } from 'vue'
import { keepForVisit, newKey, onBackPress, readVisit, toast, useKept, usePage } from '@/kit'
import { answerOf, isLoginExpired, orRefusal, type ApiEnvelope } from '@/common/reply'
import { currentUser } from '@/common/signIn/user'
import { useSubmit } from './useSubmit'

interface Asked<Wish> {
  wish: Wish
  /** The server's words when it was done: the page has still to tell. */
  done?: string
}

/**
 * Like `useSubmit`, for money: what is asked for happens once, however often that is done. When the answer is lost,
 * nobody knows whether the server has booked it: `unsure` holds what was asked for then, and asking again finds out,
 * with the same request and key. That holds for the same wish after the page has closed too, and after a refusal that
 * may say nothing about it, such as of a wrong password. What has been typed for it outlives a reload, and goes as soon
 * as it is done: nobody finds a form that would do it again.
 *
 * What must not be kept, such as a password, is no part of the wish: `send` adds it.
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
  const { path } = usePage().route
  const fields = Object.entries(first).map(([name, value]) => [name, useKept(name, value)])
  const form: Record<string, string> = reactive(Object.fromEntries(fields))
  const asked = useKept<Asked<Wish> | undefined>('asked', undefined)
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

  async function ask(wanted: Wish) {
    if (!isLost.value) asked.value = { wish: wanted }
    const { wish } = asked.value!
    const place = placeOfKey(path, wish)
    const earlier = readVisit(place) as string | undefined
    const key = earlier ?? newKey()
    keepForVisit(place, key)
    isOnItsWay = true
    const reply = await answerOf(orRefusal(send(wish, key))).finally(() => (isOnItsWay = false))
    // Who has to sign in again has not learnt what became of the lost one.
    if (!reply || (isLost.value && isLoginExpired(reply.code))) return void (isLost.value = true)
    isLost.value = false
    if (reply.success || !earlier) keepForVisit(place, undefined)
    if (reply.success) {
      for (const name in form) form[name] = ''
      asked.value = { wish, done: reply.message }
      return tell()
    }
    asked.value = undefined
    void toast(reply.message || '提交失败!', { duration: 2000 })
    return onRefused?.()
  }

  async function tell() {
    const { wish, done } = asked.value ?? {}
    if (!wish || done === undefined) return
    await onDone(wish, done)
    asked.value = undefined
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

/** Where the key of a wish stands for the visit. It tells nothing of what was wished for. */
const placeOfKey = (path: string, wish: object) =>
  `key ${bytesToHex(sha256(utf8ToBytes(JSON.stringify([currentUser()?.userId, path, wish]))))}`
