import { computed, onMounted, reactive } from 'vue'
import { usePageState } from '@/kit'
import { useLeaveLater } from './useLeaveLater'

/**
 * Leaves a form after it has been submitted, once the user has had time to read the message. If the app is reloaded
 * before that, the form is left as soon as it shows again, so that it cannot be submitted twice.
 *
 *   const end = useFormEnd(returnToList)
 *   if (reply.success) await end.finish()
 *   <button :disabled="submit.busy || end.isFinished">
 */
export function useFormEnd(leave: () => unknown, delay?: number) {
  const leaveLater = useLeaveLater()
  /**
   * Undefined until the form has been submitted, then false until the page has been left. The form may stay below the
   * next page.
   */
  const hasLeft = usePageState<boolean>('isLeft')
  const leaveSoon = (delay?: number) =>
    leaveLater(() => {
      hasLeft.value = true
      return leave()
    }, delay)

  onMounted(() => hasLeft.value === false && leaveSoon(0))

  return reactive({
    isFinished: computed(() => hasLeft.value !== undefined),
    finish() {
      hasLeft.value = false
      return leaveSoon(delay)
    },
  })
}
