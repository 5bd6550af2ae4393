import { expect, it } from 'vitest'
import type { OrderSkuData } from '@/common/orders/skuData'
import { deliveryOf } from './orderTerms'

const goods = (delivery_type: string) =>
  ({ type: 1, skuData: [{ arr: [{ delivery_type }] }] }) as unknown as OrderSkuData

it.each([
  ['1', [true, false], [true, false]],
  ['2,1', [true, true], [true, true]],
  ['3,1', [true, true], [true, false]],
  ['2,3', [false, true], [false, true]],
  // In live rooms these goods are always sent, without a choice.
  ['3', [false, true], [false, false]],
])(
  'offers the delivery methods of type %s on pages, and without the courier in live rooms',
  (type, page, room) => {
    const sides = (roomNo?: string) => {
      const { pickUp, parcel } = deliveryOf(goods(type), { roomNo })
      return [pickUp, parcel]
    }
    expect([sides(), sides('880101')]).toEqual([page, room])
  },
)
