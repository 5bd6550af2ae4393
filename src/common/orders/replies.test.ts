import { expect, it } from 'vitest'
import type { OrderRecord } from '../api/orderRecords'
import type { MemberOrder, MemberOrderDetail } from '../api/orders'
import { priceOf, totalOf } from './order'
import { orderOfDetail, orderOfList, orderOfRecord } from './replies'

it.each([
  ['the list', () => orderOfList({ orderStatus: 0, ymOrderShopLists: null } as unknown as MemberOrder)],
  ['the buyer’s page', () => orderOfDetail({ orderList: null } as unknown as MemberOrderDetail)],
  ['the shop’s page', () => orderOfRecord({ items: null } as unknown as OrderRecord, 0)],
])('reads an order for %s of which hardly anything has come', (_, read) => {
  const order = read()
  expect(order.shops.flatMap(({ lines }) => lines)).toEqual([])
  expect(priceOf(order)).toBe('0.00')
})

it('counts what is no amount as nothing', () => {
  const line = { price: '十元', quantity: 2 }
  const shop = { ymOrderDetailList: [line, { price: '3.50', quantity: 2 }] }
  const order = orderOfList({
    orderStatus: 0,
    totalAmount: '免费',
    ymOrderShopLists: [shop],
  } as unknown as MemberOrder)
  expect(order.totalAmount).toBe(0)
  expect(order.shops[0]?.lines.map(totalOf)).toEqual(['0.00', '7.00'])
})
