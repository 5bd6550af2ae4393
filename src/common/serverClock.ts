/** Difference between the servers' clock and the phone's in ms. 0 until the first response. */
export const serverClock = { offset: 0 }

/**
 * The current time by the servers' clock, in ms since 1970. Phones' clocks can be wrong by days: everything that is
 * compared with a server's time, or sent as the current date, uses this clock instead of `Date.now()`.
 */
export const serverNow = () => Date.now() + serverClock.offset

/**
 * Adjusts the clock to the `Date` header of a response. The header has whole seconds, and the response was sent at some
 * moment since the request. The clock changes only as far as it contradicts these limits, so it becomes more exact with
 * every response and does not jitter.
 */
export function followServer(date: string | undefined, requestedAt: number | undefined) {
  const sentAt = Date.parse(date ?? '')
  if (Number.isNaN(sentAt) || requestedAt === undefined) return
  const [least, most] = [sentAt - Date.now(), sentAt + 1000 - requestedAt]
  serverClock.offset = Math.min(Math.max(serverClock.offset, least), most)
}
