import type { GivenGift } from '@/common/api/roomMessages'

/**
 * A viewer's own gift is reported twice: by this phone once it is paid, and by the server to the whole room. Returns a
 * function that tells whether a report is the second one of its gift, in either order. Minutes can pass between them,
 * after a lost response or while the message line reconnects.
 */
export function createOwnGiftFilter() {
  const unmatched: { giftId: string; isFromServer: boolean }[] = []
  return function isReported({ giftId }: GivenGift, isFromServer: boolean) {
    const index = unmatched.findIndex(
      (report) => report.giftId === giftId && report.isFromServer !== isFromServer,
    )
    if (index >= 0) unmatched.splice(index, 1)
    else unmatched.push({ giftId, isFromServer })
    return index >= 0
  }
}
