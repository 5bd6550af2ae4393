/*
 * Tests recordsOf with a small clock record that stores the time last passed to it.
 */
import { expect, it } from 'vitest'
import { passTime } from './passTime'
import { recordsOf } from './recordsOf'
import { createWorld } from './world'

it("creates an area's records on first use, once per world, and passes time in them", () => {
  const made: number[] = []
  // push returns the new length, so number counts the creations: 1 for the first world, 2 for the
  // other.
  const clockOf = recordsOf(
    () => ({ number: made.push(0), now: 0 }),
    (clock, now) => void (clock.now = now),
  )
  const [one, other] = [createWorld(), createWorld()]
  passTime(one, 5)
  expect(made).toHaveLength(0)
  expect(clockOf(one)).toBe(clockOf(one))
  passTime(one, 7)
  expect(clockOf(one)).toEqual({ number: 1, now: 7 })
  expect(clockOf(other).number).toBe(2)
})
