import { usePage } from '@/kit'
import { fingerprintOf } from '@/common/fingerprint'
import { addRequest, forgetRequest, newRequest, unconfirmedOf } from '@/common/sending/sentRequests'

/**
 * Sends a request that should not be carried out twice, such as one that adds something. When the response is lost, the
 * same input is sent again with the same idempotency key, by which the server can recognise it. Requests that take
 * money use `useSubmitOnce`.
 *
 *     const addComment = useOnce(api.addComment)
 *     const reply = await addComment({ content })
 *
 * The request is declared with `mallOnce`, `postOnce` or another such function of `endpoint.ts`.
 */
export function useOnce<Input extends object, Reply extends { success: boolean } | undefined>(
  send: (input: Input, idempotencyKey: string) => Promise<Reply>,
) {
  const { path } = usePage().route
  return async (input: Input) => {
    const kind = `${path} ${fingerprintOf(input)}`
    const [earlier] = unconfirmedOf(kind)
    const request = earlier ?? newRequest({ kind, trace: () => undefined }, input)
    addRequest(request)
    const reply = await send(input, request.idempotencyKey)
    // The refusal of a repeated request, for example because the sign-in has ended, says nothing about the first one.
    if (reply && (reply.success || !earlier)) forgetRequest(request)
    return reply
  }
}
