import { newIdempotencyKey, readSessionState, writeSessionState } from '@/kit'
import { fingerprintOf } from '@/common/fingerprint'
import { currentUser } from '@/common/signIn/user'

interface PendingKey {
  key: string
  /** When the request was first sent. */
  since: number
}

/**
 * The idempotency key of a request. As long as nobody knows whether the server has carried the request out, the same
 * input gets the same key again, after a reload too. Each input has a key of its own. `scope` is what the key is valid
 * for: one opened page, or all pages of an address.
 */
export function pendingKeyOf(scope: number | string, input: object) {
  // The stored name does not reveal the input.
  const name = `key ${fingerprintOf([currentUser()?.userId, scope, input])}`
  const earlier = readSessionState(name) as PendingKey | undefined
  const { key, since } = earlier ?? { key: newIdempotencyKey(), since: Date.now() }
  writeSessionState(name, { key, since })
  return {
    key,
    /** When the same request was sent before without a clear outcome. */
    earlier: earlier?.since,
    /**
     * Drops the key once the outcome is known. The refusal of a repeated request, for example because the sign-in has
     * ended, says nothing about the first one.
     */
    settle(reply: { success: boolean }) {
      if (reply.success || !earlier) writeSessionState(name, undefined)
    },
  }
}
