import { onHide, onShow, usePage } from '@/kit'
import { useApp } from '@/common/services'
import { getStored } from '@/common/stored'

/** Returns a handler for the back arrow, which opens the page from which the user switched to the cart tab. */
export function useCartReturn() {
  const { $common } = useApp()
  const page = usePage()
  let returnPage = getStored('fromRoute')
  let isCovered = false

  // Goods opened from the cart do not change the return page.
  onHide(() => (isCovered = page.place === 'below'))
  onShow(() => {
    if (!isCovered) returnPage = getStored('fromRoute')
  })

  return () => {
    if (returnPage) $common.routerJump(returnPage.url, returnPage.type)
    else $common.routerJump('/pages/home', 'switchTab')
  }
}
