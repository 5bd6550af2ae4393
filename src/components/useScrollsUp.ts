import { ref } from 'vue'
import { onPageScroll } from '@/kit'

/**
 * Whether the page was last moved towards its top, or stands there. What floats over a page steps aside while somebody
 * goes down through it: else it would lie on the names, prices and buttons that he is looking for.
 */
export function useScrollsUp() {
  const scrollsUp = ref(true)
  let last = 0
  onPageScroll(({ scrollTop }) => {
    if (scrollTop !== last) scrollsUp.value = scrollTop < last || scrollTop <= 0
    last = scrollTop
  })
  return scrollsUp
}
