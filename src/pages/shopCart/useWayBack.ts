import { onHide, onShow, usePage } from '@/kit'
import { useApp } from '@/common/services'
import { getStored } from '@/common/stored'

/** Returns a handler for the back arrow, which opens the page from which the user switched to the cart tab. */
export function useWayBack() {
  const { $common } = useApp()
  const page = usePage()
  let cameFrom = getStored('fromRoute')
  let isCovered = false

  // Goods opened from the cart do not change the return page.
  onHide(() => (isCovered = page.place === 'below'))
  onShow(() => {
    if (!isCovered) cameFrom = getStored('fromRoute')
  })

  return () => {
    if (cameFrom) $common.routerJump(cameFrom.url, cameFrom.type)
    else $common.routerJump('/pages/home', 'switchTab')
  }
}
