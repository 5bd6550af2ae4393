import { ref, watch } from 'vue'

/** Turns true once the first screen has been drawn with all that belongs to it: what lies below it comes after. */
export function useDrawn(isComplete: () => boolean) {
  const drawn = ref(false)
  watch(
    isComplete,
    (complete) => {
      if (complete) requestAnimationFrame(() => setTimeout(() => (drawn.value = true)))
    },
    { immediate: true },
  )
  return drawn
}
