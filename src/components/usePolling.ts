import { ref, watch } from 'vue'
import { onHide, onShow } from '@/kit'
import { growingPauses, scatter } from '@/common/pauses'

/**
 * Repeats a request while the page is visible and there is a `reason`, which is neither false nor undefined: at once,
 * and then after growing pauses. A request is sent only after the response to the previous one. Use it for reading only:
 * a refused change would be refused again and again.
 *
 * `isShared`: the reason arises on all phones at the same moment. The requests are then spread over some seconds.
 *
 *   usePolling(() => isInterrupted.value, room.refresh, { isShared: true })
 */
export function usePolling(reason: () => unknown, request: () => unknown, { isShared = false } = {}) {
  const isVisible = ref(false)
  onShow(() => (isVisible.value = true))
  onHide(() => (isVisible.value = false))

  let pending: Promise<unknown> | undefined
  watch([isVisible, reason], async ([visible, current], _, onCleanup) => {
    if (!visible || (current ?? false) === false) return
    let isStopped = false
    onCleanup(() => (isStopped = true))
    if (isShared) await scatter()
    for (const pause = growingPauses({ isShared }); !isStopped; await pause())
      await (pending ??= Promise.resolve(request()).finally(() => (pending = undefined)))
  })
}
