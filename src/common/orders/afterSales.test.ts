import { expect, it } from 'vitest'
import type { AfterSaleRecord } from '../api/afterSales'
import { afterSaleTypeOf, caseDeadline } from './afterSales'

it.each([
  [3, '0', 1],
  [3, '1', 1],
  [4, '0', 0],
  [4, '1', 1],
  [5, '0', 0],
  [5, '1', 0],
  [8, '0', 0],
  [8, '1', 1],
] as const)('of an order in state %i with delivery %s, goes back: %i', (orderStatus, wlStatus, type) => {
  expect(afterSaleTypeOf({ orderStatus, wlStatus })).toBe(type)
})

it('allows five days to return goods, and one to respond about a refund', () => {
  const examined = '2024-10-24 16:29:41'
  const record = { refundGoodsExamineTime: examined, refundExamineTime: examined } as AfterSaleRecord
  const ends = (status: number, afterSaleType: 0 | 1) => caseDeadline({ ...record, status, afterSaleType })
  expect(ends(4, 0)).toBe(new Date('2024-10-29T16:29:41+08:00').getTime())
  expect(ends(7, 1)).toBe(new Date('2024-10-25T16:29:41+08:00').getTime())
  expect(ends(5, 0)).toBeUndefined()
  expect(
    caseDeadline({ ...record, status: 1, afterSaleType: 0, refundGoodsExamineTime: null }),
  ).toBeUndefined()
})
