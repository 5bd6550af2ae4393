import { minute } from '../dates'
import { recordsOf } from '../records/recordsOf'
import { createMarket, sell, type Market } from './records'
import { seedMarket } from './seeds'

/** How often seeded traders buy released units, and how many at once. */
const [pause, portion] = [10 * minute, 4]

/** Released units are sold gradually while the market is open. */
function passTime(market: Market, now: number) {
  for (const listing of market.listings) {
    if (!listing.owner || listing.endedAt || !market.isOpen(now)) continue
    const isDue = Math.floor((now - listing.at) / pause) * portion
    const sold = listing.count - market.leftOf(listing)
    if (isDue > sold) sell(market, listing, isDue - sold, now)
  }
}

/** The promotion market of a world. */
export const marketOf = recordsOf((world) => {
  const market = createMarket(world)
  seedMarket(market, world)
  return market
}, passTime)
