import { ref } from 'vue'
import { onShow } from '@/kit'
import { getStored } from '@/common/stored'

/**
 * The open state of the sheet in which a specification is selected. After a visit to the confirmation page, the sheet
 * is closed if the order was placed, and still open otherwise. Call `startOrdering` before opening that page.
 */
export function useChoiceSheet() {
  const isOpen = ref(false)
  let isOrdering = false
  onShow(() => {
    if (isOrdering && (getStored('skuData') || undefined)?.ordered) isOpen.value = false
    isOrdering = false
  })
  return { isOpen, startOrdering: () => void (isOrdering = true) }
}
