import { day } from '../dates'
import { lapse } from './afterSales'
import { decide, isDue } from './book'
import { receive, type ShopOrder } from './order'
import { arrivalOf, travel } from './parcels'
import { passTimeInAreas } from './recordsOf'
import type { World } from './world'

/** Delivered orders count as received after this time, even without the buyer's confirmation. */
const receiptDeadline = 10 * day

/** Applies everything that happens automatically as time passes. Runs before each response. */
export function passTime(world: World, now = Date.now()) {
  const { orders, quickSales, afterSales, book } = world
  for (const shop of orders.all.flatMap(({ shops }) => shops)) {
    for (const parcel of shop.parcels) travel(parcel, now)
    const arrival = arrivalIn(shop)
    if (arrival && arrival + receiptDeadline <= now) receive(shop, arrival + receiptDeadline)
  }
  quickSales.follow()
  for (const sale of afterSales.all) lapse(sale, now)
  for (const withdrawal of book.withdrawals) if (isDue(withdrawal, now)) decide(withdrawal, 1, '', now)
  passTimeInAreas(world, now)
}

/** Time at which the last parcel was delivered, once all have arrived. */
function arrivalIn({ parcels }: ShopOrder) {
  const arrivals = parcels.map(arrivalOf)
  return arrivals.includes(undefined) ? undefined : Math.max(0, ...arrivals.map(Number))
}
