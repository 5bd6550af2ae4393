import { newIdempotencyKey, toast, usePageState, useSessionState } from '@/kit'
import { fingerprintOf } from '@/common/fingerprint'
import { isLoginExpired, ReportedError, type ApiEnvelope } from '@/common/reply'
import { currentUser } from '@/common/signIn/user'

/** An order that has been sent, with its number once the server has responded. */
export interface OrderAttempt<Input = unknown> {
  key: string
  /** The order's input. Phones have stored it under this name since earlier versions. */
  wish: Input
  ordernum?: string
}

export interface PlacedOrder {
  ordernum: string
  /** Whether this request has created the order, so that it cannot have been paid yet. */
  isNew: boolean
}

export interface OrderOnceOptions<Input> {
  /** Sends the order. After a lost response it is called again with the same input and key. */
  send: (
    input: Input,
    idempotencyKey: string,
  ) => Promise<ApiEnvelope<{ order_num: string } | null> | undefined>
  /** An order to continue with when the page has none of its own. */
  earlier?: OrderAttempt<Input>
  /**
   * Keeps the order for the whole session instead of with its page. The text identifies what is ordered, such as the
   * bill of a restaurant. For servers that take the money themselves: such an order must survive going back one page.
   */
  sessionKey?: string
}

/**
 * Places an order once, however often the button is tapped: after a lost response the same request is sent again with
 * the same key, by which the server finds the order that it may have created. A reload of the app keeps the order.
 *
 * When the server refuses the repeated request, for example because it came too soon, the buyer can change the order.
 * The unchanged order is still sent with its first key.
 */
export function useOrderOnce<Input>({ send, earlier, sessionKey }: OrderOnceOptions<Input>) {
  const attempt = sessionKey
    ? useSessionState(`order ${currentUser()?.userId} ${sessionKey}`, earlier)
    : usePageState('order', earlier)
  /** An order whose first response was lost and whose repetition was refused. It may exist. */
  const doubtful = usePageState<OrderAttempt<Input>>(`doubtful ${sessionKey ?? ''}`)
  const isDoubtful = (input: Input) =>
    doubtful.value !== undefined && fingerprintOf(doubtful.value.wish) === fingerprintOf(input)

  async function place(input: Input): Promise<PlacedOrder> {
    const { ordernum } = attempt.value ?? {}
    if (ordernum) return { ordernum, isNew: false }
    if (!attempt.value && isDoubtful(input)) attempt.value = doubtful.value
    const isRepeated = Boolean(attempt.value)
    attempt.value ??= { key: newIdempotencyKey(), wish: input }
    const sent = attempt.value
    const reply = await send(sent.wish, sent.key)
    if (!reply) throw new ReportedError()
    if (!reply.success || !reply.data) {
      // Kept after a success without a number: the same request finds the order. Kept also when the sign-in has ended
      // since a lost response: that refusal does not tell whether there is an order.
      if (!reply.success && !(isRepeated && isLoginExpired(reply.code))) {
        if (isRepeated) doubtful.value = sent
        attempt.value = undefined
      }
      void toast(reply.success ? '订单生成中,请稍后再试' : reply.message || '失败')
      throw new ReportedError(reply.message, reply)
    }
    doubtful.value = undefined
    // Some servers send the number as a bare number.
    const placed = String(reply.data.order_num)
    attempt.value = { ...sent, ordernum: placed }
    return { ordernum: placed, isNew: !isRepeated }
  }

  return {
    attempt,
    /** The input of the order that was sent. The order may exist, so the input can no longer change. */
    get input() {
      return attempt.value?.wish
    },
    get ordernum() {
      return attempt.value?.ordernum
    },
    place,
    /** Allows the next order. */
    forget: () => void (attempt.value = undefined),
  }
}
