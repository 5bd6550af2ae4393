import { computed, onMounted, reactive } from 'vue'
import { usePageState } from '@/kit'
import { useLeaveLater } from './useLeaveLater'

/**
 * Leaves a form after it has been submitted, once the user has had time to read the message. If the app is reloaded
 * before that, the form is left as soon as it shows again, so that it cannot be submitted twice.
 *
 *   const end = useFormEnd(returnToList)
 *   if (reply.success) await end.reach()
 *   <button :disabled="submit.busy || end.isReached">
 */
export function useFormEnd(leave: () => unknown, delay?: number) {
  const leaveLater = useLeaveLater()
  /**
   * Undefined until the form has been submitted, then false until the page has been left. The form may stay below the
   * next page.
   */
  const isLeft = usePageState<boolean>('isLeft')
  const goOn = (delay?: number) =>
    leaveLater(() => {
      isLeft.value = true
      return leave()
    }, delay)

  onMounted(() => isLeft.value === false && goOn(0))

  return reactive({
    isReached: computed(() => isLeft.value !== undefined),
    reach() {
      isLeft.value = false
      return goOn(delay)
    },
  })
}
