import { newIdempotencyKey, toast, usePageState, useSessionState } from '@/kit'
import { isLoginExpired, ReportedError, type ApiEnvelope } from '@/common/reply'
import { currentUser } from '@/common/signIn/user'

/** An order that has been asked for, with its number once the server has given one. */
export interface OrderAttempt<Wish = unknown> {
  key: string
  wish: Wish
  ordernum?: string
}
type Placed = ApiEnvelope<{ order_num: string } | null> | undefined

/**
 * The order that a page confirms. It is placed once, however often it is asked for: after a lost answer the same
 * request is sent again with the same key, by which the server finds the order that it may have placed already. A
 * reload of the app keeps it.
 *
 * Where the server takes the money itself, one step back must not lose it either: `about` names what it is for, such as
 * the bill of a restaurant. Whoever comes again goes on with that order, until it is forgotten.
 */
export function useOrderOnce<Wish>(
  send: (wish: Wish, idempotencyKey: string) => Promise<Placed>,
  {
    earlier,
    about,
  }: {
    /** One to go on with, where the page has none of its own. */
    earlier?: OrderAttempt<Wish>
    about?: string
  } = {},
) {
  const attempt = about
    ? useSessionState(`order ${currentUser()?.userId} ${about}`, earlier)
    : usePageState('order', earlier)

  async function place(wish: Wish) {
    const { ordernum } = attempt.value ?? {}
    if (ordernum) return ordernum
    const isRepeated = Boolean(attempt.value)
    attempt.value ??= { key: newIdempotencyKey(), wish }
    const asked = attempt.value
    const reply = await send(asked.wish, asked.key)
    if (!reply) throw new ReportedError()
    if (!reply.success || !reply.data) {
      // Of an order that was placed without a word of its number, the same request finds it. Who has to sign in
      // again has not learnt whether there is one.
      if (!reply.success && !(isRepeated && isLoginExpired(reply.code))) attempt.value = undefined
      void toast(reply.message || '失败')
      throw new ReportedError(reply.message, reply)
    }
    attempt.value = { ...asked, ordernum: reply.data.order_num }
    return reply.data.order_num
  }

  return {
    attempt,
    /** What has been asked for. It may exist: nothing of it can be changed any more. */
    get wish() {
      return attempt.value?.wish
    },
    /** Its number, once the server has given one. */
    get ordernum() {
      return attempt.value?.ordernum
    },
    place,
    /** It has been given up: another may be asked for. */
    forget: () => void (attempt.value = undefined),
  }
}
