import { networkType, onNetworkChange, stack } from '@/kit'
import type { Navigation } from '../navigation'

const noNetworkPage = '/pages_other/noNetwork'
let watching = false

/** Shows the no-network page when a request failed for want of a network, and from then on whenever it is lost. */
export async function leaveWhenOffline(navigation: Navigation) {
  const leave = () => {
    if (!stack.some((page) => page.route.path === noNetworkPage)) navigation.routerJump(noNetworkPage)
  }
  if ((await networkType()) === 'none') leave()
  if (watching) return
  watching = true
  onNetworkChange((type) => {
    if (type === 'none') leave()
  })
}
