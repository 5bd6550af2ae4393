import { ref } from 'vue'
import { blockTapSpot } from '@/kit'
import { ReportedError } from '@/common/reply'

/**
 * The action of a button that orders, pays or saves. From the tap until the answer further taps do nothing,
 * and for a moment after it none where the button was; `busy` lets the button show it.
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
      // Of a failed request the user has been told; the form stays as it is.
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
