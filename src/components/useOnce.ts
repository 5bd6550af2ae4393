import { usePage } from '@/kit'
import { pendingKeyOf } from './pendingKeyOf'

/**
 * Sends a request that must not be carried out twice, such as one that adds something. When the response is lost, the
 * same input is sent again with the same idempotency key, by which the server recognises it. This holds while the page
 * is open, after a reload too. For money there is `useSubmitOnce`.
 *
 *   const addComment = useOnce(api.addComment)
 *   const reply = await addComment({ content })
 *
 * The request is a `mallOnce`, `postOnce`, `portalOnce` or `marketOnce` endpoint.
 */
export function useOnce<Input extends object, Reply extends { success: boolean } | undefined>(
  send: (input: Input, idempotencyKey: string) => Promise<Reply>,
) {
  const { id } = usePage()
  return async (input: Input) => {
    const pendingKey = pendingKeyOf(id, input)
    const reply = await send(input, pendingKey.key)
    if (reply) pendingKey.settle(reply)
    return reply
  }
}
