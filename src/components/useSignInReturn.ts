import { inject, watch } from 'vue'
import { pageKey } from '@/kit'
import { isSignedIn } from '@/common/signIn/user'

/**
 * Loads again what servers have refused because the sign-in had ended: calls `reload` when the user returns to the page
 * after signing in, if `isRefused()`. `useRecord` and `usePagedList` do this by themselves.
 */
export function useSignInReturn(isRefused: () => boolean, reload: () => unknown) {
  const page = inject(pageKey, undefined)
  // Runs after the page's `onShow` handlers, which may have started to load the same.
  watch(
    () => page?.place,
    (place) => {
      if (place === 'top' && isRefused() && isSignedIn()) void reload()
    },
  )
}
