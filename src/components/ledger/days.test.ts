import { afterEach, expect, it, vi } from 'vitest'
import { lastDays } from './days'

afterEach(() => vi.useRealTimers())

it.each([
  ['2026-05-20', { days: 6 }, '2026-05-14'],
  ['2026-05-20', { months: 1 }, '2026-04-20'],
  ['2026-03-31', { months: 1 }, '2026-02-28'],
  ['2026-01-31', { months: 3 }, '2025-10-31'],
])('on %s, starts a range of the last %o on %s', (today, ago, from) => {
  vi.setSystemTime(`${today}T10:00:00+08:00`)
  expect(lastDays(ago)).toEqual({ from, to: today })
})
