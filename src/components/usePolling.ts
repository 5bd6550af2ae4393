import { watch } from 'vue'
import { createBackoff, randomDelay } from '@/common/backoff'
import { useVisibility } from './useVisibility'

/**
 * Repeats a request while the page is visible and `reason` is neither false nor undefined: at once, and then after
 * growing pauses. A request is sent only after the response to the previous one. Use it for reading only: a refused
 * change would be refused again and again.
 *
 * Set `spread` if the reason arises on all phones at the same moment. Their first requests are then spread over some
 * seconds.
 *
 *   usePolling(() => isInterrupted.value, room.refresh, { spread: true })
 */
export function usePolling(reason: () => unknown, request: () => unknown, { spread = false } = {}) {
  const isVisible = useVisibility()
  let pending: Promise<unknown> | undefined
  watch([isVisible, reason], async ([visible, current], _, onCleanup) => {
    if (!visible || (current ?? false) === false) return
    let isStopped = false
    onCleanup(() => (isStopped = true))
    if (spread) await randomDelay()
    for (const pause = createBackoff({ spread }); !isStopped; await pause())
      await (pending ??= Promise.resolve(request()).finally(() => (pending = undefined)))
  })
}
