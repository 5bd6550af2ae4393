import { ref } from 'vue'
import { blockTapSpot } from '@/kit'
import { ReportedError } from '@/common/reply'

/**
 * Wraps the action of a button that orders, pays or saves. Further taps are ignored until the action has ended, and for
 * a moment after that all taps where the button was. `busy` tells the button to show its progress.
 *
 *   const save = useSubmit(async () => { ... })
 *   <button class="form-btn" :disabled="save.busy" @click="save()">保存</button>
 */
export function useSubmit<Args extends unknown[]>(action: (...args: Args) => Promise<unknown>) {
  const running = ref(false)
  async function submit(...args: Args) {
    if (running.value) return
    running.value = true
    try {
      await action(...args)
    } catch (error) {
      // The user has already seen why the request failed. The form stays as it is.
      if (!(error instanceof ReportedError)) throw error
    } finally {
      running.value = false
      blockTapSpot()
    }
  }
  return Object.defineProperty(submit, 'busy', { get: () => running.value }) as typeof submit & {
    readonly busy: boolean
  }
}
