import { ref } from 'vue'
import { onShow } from '@/kit'
import { getStored } from '@/common/stored'

/**
 * Whether the sheet is open on which goods are chosen for an order. Who comes back with an order has what he wanted;
 * without one, he finds his choice. `leave` tells that he goes to order them.
 */
export function useChoiceSheet() {
  const isOpen = ref(false)
  let isOrdering = false
  onShow(() => {
    if (isOrdering && (getStored('skuData') || undefined)?.ordered) isOpen.value = false
    isOrdering = false
  })
  return { isOpen, leave: () => void (isOrdering = true) }
}
