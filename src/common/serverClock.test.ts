import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { openApp } from '../../tests/openApp'
import { followServer, serverClock, serverNow } from './serverClock'

const minute = 60_000

/** Simulates a response from a server whose clock differs from the phone's. */
function respond(difference: number, delay = 100) {
  const requestedAt = Date.now()
  vi.advanceTimersByTime(delay / 2)
  const date = new Date(Date.now() + difference).toUTCString()
  vi.advanceTimersByTime(delay / 2)
  followServer(date, requestedAt)
}

beforeEach(() => void vi.useFakeTimers({ now: Date.UTC(2027, 0, 4, 1, 30, 0, 250) }))
afterEach(() => void (serverClock.offset = 0))

it.each([0, 5_000, -5_000, 10 * minute, -2 * 24 * 60 * minute])(
  'follows a server whose clock differs by %i ms to less than a second',
  (difference) => {
    for (let count = 0; count < 5; count++) {
      respond(difference)
      expect(Math.abs(serverNow() - Date.now() - difference)).toBeLessThan(1_000)
      vi.advanceTimersByTime(1_237)
    }
    expect(Math.abs(serverNow() - Date.now() - difference)).toBeLessThan(400)
  },
)

it('keeps the clock after a response that took long or has no readable date', () => {
  respond(10 * minute)
  const { offset } = serverClock
  respond(10 * minute, 30_000)
  followServer(undefined, Date.now())
  followServer('soon', Date.now())
  expect(serverClock.offset).toBe(offset)
})

it.each([10 * 60, -10 * 60])(
  'follows the responses of the app on a phone that is %i s ahead',
  async (phoneAhead) => {
    await openApp('/pages/home', { phoneAhead })
    expect(Math.abs(serverClock.offset + phoneAhead * 1000)).toBeLessThan(1_500)
  },
)
