import { describe, expect, it } from 'vitest'
import type { OrderFields, OrderLine, ShopOrder } from './order'
import { readLine, readOrder, readShop } from './replies/read'
import {
  buyerActions,
  buyerListActions,
  isOverSevenDays,
  mayApplyForLine,
  purchaseActions,
  shopActions,
  storeActions,
} from './rules'

interface OrderChanges extends Partial<OrderFields> {
  shop?: Partial<ShopOrder>
  line?: Partial<OrderLine>
}
/** Returnable goods of one shop, in transit to the buyer by default. */
function order({ shop, line, ...changes }: OrderChanges) {
  const { orderStatus = 3, pickUp = false } = changes
  const goods = readLine({
    childOrderStatus: orderStatus,
    pickUp,
    productSupportRefund: true,
    afterSaleNo: 'A1',
    ...line,
  })
  return readOrder({
    orderStatus,
    pickUp,
    isPubGoods: 0,
    isSentForShop: false,
    paymentChannel: 1,
    confirmReceiptTime: '',
    totalAmount: '10.00',
    ...changes,
    shops: [readShop({ supportRefund: true, hasCases: true, lines: [goods], ...shop })],
  })
}

const now = new Date('2026-05-20T12:00:00+08:00').getTime()
const lastWeek = '2026-05-13 11:59:59'
const pickUp = true

describe('actions of a buyer', () => {
  it.each<[string, OrderChanges, list: string, detail: string]>([
    ['to pay', { orderStatus: 0 }, 'cancel pay', 'cancel pay'],
    [
      'to pay by bank, or partly with vouchers',
      { orderStatus: 0, paymentChannel: 11 },
      'cancel pay',
      'cancel pay',
    ],
    ['to pay at the counter', { orderStatus: 0, paymentChannel: 15 }, 'cancel', 'cancel'],
    ['to pay at the counter by Alipay', { orderStatus: 0, paymentChannel: 101 }, 'cancel', 'cancel'],
    ['to ship', { orderStatus: 3 }, 'apply', 'apply'],
    ['to ship, paid with vouchers', { orderStatus: 3, paymentChannel: 10 }, '', ''],
    ['to ship, green sale', { orderStatus: 3, isPubGoods: 7 }, '', ''],
    ['to ship, older', { orderStatus: 3, shop: { hasCases: false } }, '', 'refund'],
    ['to ship, with a case', { orderStatus: 3, shop: { mainApplyAfterSale: true } }, 'case', 'case'],
    [
      'to ship, with a case whose number is unknown',
      { orderStatus: 3, shop: { mainApplyAfterSale: true }, line: { afterSaleNo: '' } },
      'case',
      '',
    ],
    ['sent', { orderStatus: 4 }, 'logistics apply receive', 'apply receive'],
    [
      'sent, without the right to return',
      { orderStatus: 4, line: { productSupportRefund: false } },
      'logistics receive',
      'receive',
    ],
    [
      'sent, when nothing says whether it can be returned',
      { orderStatus: 4, line: { productSupportRefund: undefined } },
      'logistics receive',
      'apply receive',
    ],
    ['to fetch', { orderStatus: 4, pickUp }, 'apply pickUpCode receive', 'apply receive'],
    [
      'to collect, without the right to return',
      { orderStatus: 4, pickUp, shop: { supportRefund: false }, line: { productSupportRefund: false } },
      'apply pickUpCode receive',
      'receive',
    ],
    ['received', { orderStatus: 5 }, 'logistics apply evaluate', 'evaluate apply'],
    ['received long ago', { orderStatus: 5, confirmReceiptTime: lastWeek }, 'logistics evaluate', 'evaluate'],
    ['evaluated', { orderStatus: 6 }, 'logistics evaluation', 'evaluation'],
    ['evaluated, service centre', { orderStatus: 6, isPubGoods: 5 }, 'logistics', ''],
    ['refunded', { orderStatus: 7 }, 'case', ''],
    [
      'refunding, sent',
      { orderStatus: 11, shop: { shipNumber: 'SF1', mainApplyAfterSale: true } },
      'logistics case',
      'case',
    ],
    [
      'refund requested, flash sale',
      { orderStatus: 8, isPubGoods: 3, shop: { mainApplyAfterSale: true } },
      'case',
      'case',
    ],
    ['case closed', { orderStatus: 12, shop: { mainApplyAfterSale: true } }, 'logistics case', 'case'],
  ])('%s', (_, changes, list, detail) => {
    expect(buyerListActions(order(changes), now).join(' ')).toBe(list)
    expect(buyerActions(order(changes), { now }).join(' ')).toBe(detail)
  })

  it('offers only after-sales service on a read-only page', () => {
    expect(buyerActions(order({ orderStatus: 5 }), { readOnly: true, now })).toEqual(['apply'])
    expect(buyerActions(order({ orderStatus: 0 }), { readOnly: true, now })).toEqual([])
  })

  it.each<[boolean, OrderChanges]>([
    [true, { orderStatus: 3 }],
    [false, { orderStatus: 3, pickUp }],
    [false, { orderStatus: 3, shop: { hasCases: false } }],
    [true, { orderStatus: 4, pickUp, line: { productSupportRefund: false } }],
    [false, { orderStatus: 4, line: { productSupportRefund: false } }],
    [false, { orderStatus: 4, line: { productSupportRefund: undefined } }],
    [true, { orderStatus: 5 }],
    [false, { orderStatus: 5, isPubGoods: 3 }],
    [false, { orderStatus: 5, confirmReceiptTime: lastWeek }],
    [false, { orderStatus: 5, line: { applyAfterSale: true } }],
    [false, { orderStatus: 6 }],
  ])('offers after-sales service for one line: %s for %o', (offered, changes) => {
    const { shops } = order(changes)
    expect(mayApplyForLine({ ...order(changes), shops }, shops[0]!.lines[0]!, now)).toBe(offered)
  })
})

it('counts seven days to the second', () => {
  expect(isOverSevenDays('2026-05-13 12:00:00', now)).toBe(false)
  expect(isOverSevenDays(lastWeek, now)).toBe(true)
  expect(isOverSevenDays('', now)).toBe(false)
  expect(isOverSevenDays('null', now)).toBe(false)
})

it.each<[string, OrderChanges, sold: string, bought: string]>([
  ['to pay', { orderStatus: 0 }, '', 'cancel settle'],
  ['to ship', { orderStatus: 3 }, 'ship', ''],
  ['sent', { orderStatus: 4 }, 'changeParcel logistics', 'logistics store'],
  ['to fetch', { orderStatus: 4, pickUp }, 'writeOff', 'store'],
  ['received', { orderStatus: 5 }, 'logistics', 'logistics'],
  ['refunding', { orderStatus: 8 }, '', ''],
])('offers a shop the actions that its order needs: %s', (_, changes, sold, bought) => {
  expect(shopActions(order(changes)).join(' ')).toBe(sold)
  expect(shopActions(order({ ...changes, isPubGoods: 2 }), { bought: true }).join(' ')).toBe(bought)
})

it.each<[string, OrderChanges, list: string, detail: string]>([
  ['to send', { orderStatus: 3 }, 'ship', 'ship'],
  ['to send, although the buyer collects it', { orderStatus: 3, pickUp }, 'ship', ''],
  ['sent', { orderStatus: 4 }, 'logistics changeParcel', 'logistics changeParcel'],
  ['sent by another party', { orderStatus: 4, isSentForShop: true }, 'logistics', 'logistics'],
  ['to fetch', { orderStatus: 4, pickUp }, 'writeOff', 'writeOff'],
  ['to collect from another party', { orderStatus: 4, pickUp, isSentForShop: true }, 'writeOff', ''],
  ['judged', { orderStatus: 6 }, 'logistics', 'logistics'],
  ['refunded', { orderStatus: 7 }, '', ''],
])('offers a franchise store the actions for an order that is %s', (_, changes, list, detail) => {
  expect(storeActions(order(changes), { inList: true }).join(' ')).toBe(list)
  expect(storeActions(order(changes)).join(' ')).toBe(detail)
})

it.each([
  [0, '', ''],
  [3, '', 'apply'],
  [4, 'logistics store', 'logistics apply store'],
  [5, 'logistics', 'logistics'],
  [8, '', 'case'],
  [11, '', 'case'],
])('lets a store receive a purchase, and return green goods: %i', (orderStatus, voucher, green) => {
  const offered = (hasCases: boolean) => purchaseActions(order({ orderStatus, shop: { hasCases } })).join(' ')
  expect([offered(false), offered(true)]).toEqual([voucher, green])
})
