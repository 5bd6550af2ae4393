import { ref } from 'vue'
import { onHide, onShow } from '@/kit'

/** Whether the page is visible: no other page covers it, and the app is in the foreground. */
export function useVisibility() {
  const isVisible = ref(false)
  onShow(() => (isVisible.value = true))
  onHide(() => (isVisible.value = false))
  return isVisible
}
