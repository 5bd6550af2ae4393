import { onScopeDispose, ref, watch } from 'vue'

/** For what belongs to the first screen and takes longer, the rest does not wait. */
const patience = 1000

/** Turns true once the first screen has been drawn with all that belongs to it: what lies below it comes after. */
export function useDrawn(isComplete: () => boolean) {
  const drawn = ref(false)
  const end = () => (drawn.value = true)
  const timer = setTimeout(end, patience)
  onScopeDispose(() => clearTimeout(timer))
  watch(
    isComplete,
    (complete) => {
      if (complete) requestAnimationFrame(() => setTimeout(end))
    },
    { immediate: true },
  )
  return drawn
}
