import { nextTick } from 'vue'
import { onHide, onShow, usePage } from '@/kit'
import type { Failure } from '@/common/reply'
import { isSignedIn } from '@/common/signIn/user'

/**
 * Repeats a failed request when the user returns to the page, and after an expired sign-in once they have signed in.
 */
export function useRetryOnReturn(failure: () => Failure | undefined, retry: () => unknown) {
  // Login may have opened before the failure was shown.
  let wasLeft = usePage().place !== 'top'
  onHide(() => (wasLeft = true))
  onShow(async () => {
    // The page may have reloaded by itself and removed the component.
    await nextTick()
    const reason = failure()?.reason
    if (wasLeft && reason && (reason !== 'signedOut' || isSignedIn())) retry()
  })
}
