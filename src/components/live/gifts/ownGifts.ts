import type { GivenGift } from '@/common/api/roomMessages'

/** Maximum time between the two reports of a gift, in ms. */
const longestDelay = 10_000

/**
 * A viewer's own gift is reported twice: by this phone once it is paid, and by the server to the whole room. Returns a
 * function that tells whether a report is the second one of its gift, in either order.
 */
export function createOwnGiftFilter() {
  let unmatched: { giftId: string; isFromServer: boolean; at: number }[] = []
  return function isReported({ giftId }: GivenGift, isFromServer: boolean) {
    const now = Date.now()
    unmatched = unmatched.filter(({ at }) => now - at < longestDelay)
    const index = unmatched.findIndex(
      (report) => report.giftId === giftId && report.isFromServer !== isFromServer,
    )
    if (index >= 0) unmatched.splice(index, 1)
    else unmatched.push({ giftId, isFromServer, at: now })
    return index >= 0
  }
}
