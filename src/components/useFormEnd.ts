import { computed, onMounted, reactive } from 'vue'
import { usePageState } from '@/kit'
import { useLeaveLater } from './useLeaveLater'

/**
 * What follows once a server has taken a form: the person reads so, and is led on. Whoever loads the app anew meanwhile
 * is led on too: he finds no form that would do it again.
 *
 *   const end = useFormEnd(returnToList)
 *   if (reply.success) await end.reach()
 *   <button :disabled="submit.busy || end.isReached">
 */
export function useFormEnd(leave: () => unknown, delay?: number) {
  const leaveLater = useLeaveLater()
  /** Nothing before the end. The form may stay below the page that follows. */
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
