import { onScopeDispose, ref, watch } from 'vue'

/** Longest wait for the first screen, in ms. After that, the rest of the page loads anyway. */
const maxWait = 1000

/** Returns a ref that turns true once the first screen is complete, so that content further down can start to load. */
export function useFirstScreenDrawn(isComplete: () => boolean) {
  const drawn = ref(false)
  const end = () => (drawn.value = true)
  const timer = setTimeout(end, maxWait)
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
