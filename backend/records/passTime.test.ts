/*
 * Checks that passTime, run for one hour later, leaves the states of freshly seeded records
 * unchanged, from a Monday through the following Sunday.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { roomsOf } from '../live/roomsOf'
import { mealsOf } from '../meal/mealsOf'
import { passTime } from './passTime'
import { createWorld } from './world'

// Gives the next test the real Date again, which vi.setSystemTime replaces.
afterEach(() => void vi.useRealTimers())

// Otherwise, tests that read a seeded record twice would fail on some days.
it.each(['04', '05', '06', '07', '08', '09', '10'])(
  'keeps the state of seeded records for an hour on 2027-01-%s',
  (day) => {
    vi.setSystemTime(`2027-01-${day}T10:00:00+08:00`)
    const world = createWorld()
    const { orders } = mealsOf(world)
    roomsOf(world)
    // A function, because the states must be read anew after passTime has changed records in
    // place.
    const states = () => [
      world.book.withdrawals.map(({ state }) => state),
      world.orders.all.flatMap(({ shops }) => shops.map(({ state }) => state)),
      world.afterSales.all.map(({ state }) => state),
      orders.map(({ cancelledAt }) => cancelledAt),
    ]
    const before = states()
    passTime(world, Date.now() + 3_600_000)
    expect(states()).toEqual(before)
  },
)
