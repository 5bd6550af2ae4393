import { onScopeDispose } from 'vue'

/**
 * Runs an action once its calls have paused, with the arguments of the last call, for example for a search while the
 * user types. Cancelled when the page closes. Buttons that order, pay or save need `useSubmit` instead.
 */
export function debounce<Args extends unknown[]>(action: (...args: Args) => void, delay = 500) {
  let timer: ReturnType<typeof setTimeout> | undefined
  onScopeDispose(() => clearTimeout(timer), true)
  return (...args: Args) => {
    clearTimeout(timer)
    timer = setTimeout(() => action(...args), delay)
  }
}
