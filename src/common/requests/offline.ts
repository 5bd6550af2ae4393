import { networkType, onNetworkChange, type NetworkType } from '@/kit'
import type { Navigation } from '../navigation'

let watching = false
/** Who has gone back from the no-network page looks on without a network, until it is lost anew. */
let told = false

/** Shows the no-network page when a request failed for want of a network, and from then on whenever it is lost. */
export async function showOfflinePage(navigation: Navigation) {
  const heed = (type: NetworkType) => {
    if (type === 'none' && !told) navigation.routerJump('/pages_other/noNetwork')
    told = type === 'none'
  }
  heed(await networkType())
  if (watching) return
  watching = true
  onNetworkChange(heed)
}
