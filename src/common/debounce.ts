import { onScopeDispose } from 'vue'

/**
 * Runs an action once its calls have paused, with what the last of them said: for a search while somebody types.
 * It is dropped when its page closes. A button that orders, pays or saves needs `useSubmit` instead.
 */
export function debounce<Args extends unknown[]>(action: (...args: Args) => void, delay = 500) {
  let timer: ReturnType<typeof setTimeout> | undefined
  onScopeDispose(() => clearTimeout(timer), true)
  return (...args: Args) => {
    clearTimeout(timer)
    timer = setTimeout(() => action(...args), delay)
  }
}
