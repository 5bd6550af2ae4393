import { onHide, onShow, usePage } from '@/kit'
import { useApp } from '@/common/services'
import { getStored } from '@/common/stored'

/** The arrow of the cart leads to the page from which the person switched to this tab. */
export function useWayBack() {
  const { $common } = useApp()
  const page = usePage()
  let cameFrom = getStored('fromRoute')
  let isCovered = false

  // Goods that were opened from the cart itself are not where he came from.
  onHide(() => (isCovered = page.place === 'below'))
  onShow(() => {
    if (!isCovered) cameFrom = getStored('fromRoute')
  })

  return () => {
    if (cameFrom) $common.routerJump(cameFrom.url, cameFrom.type)
    else $common.routerJump('/pages/home', 'switchTab')
  }
}
