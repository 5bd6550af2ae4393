import { newIdempotencyKey, usePageState } from '@/kit'
import { fingerprintOf } from '@/common/fingerprint'

/**
 * Lets a server do once what is asked for again because its answer got lost: the same wish goes out with the same key,
 * by which the server finds what it has done already. That holds until it agrees, after a reload too: a refusal, such as
 * that of an ended sign-in, does not tell what has become of the request before it. For whatever adds something, and
 * for what cannot be done twice; for money there is `useSubmitOnce`.
 *
 *   const addComment = useOnce(api.addComment)
 *   const reply = await addComment({ content })
 *
 * The request is a `mallOnce`, `postOnce`, `portalOnce` or `marketOnce` endpoint.
 */
export function useOnce<Wish extends object, Reply extends { success: boolean } | undefined>(
  send: (wish: Wish, idempotencyKey: string) => Promise<Reply>,
) {
  /** Of this and their words the keys of wishes are made, so that none of them is written down. */
  const doubt = usePageState<string>('once')
  return async (wish: Wish) => {
    const isRepeated = doubt.value !== undefined
    doubt.value ??= newIdempotencyKey()
    const reply = await send(wish, fingerprintOf([doubt.value, wish]))
    if (reply && (reply.success || !isRepeated)) doubt.value = undefined
    return reply
  }
}
