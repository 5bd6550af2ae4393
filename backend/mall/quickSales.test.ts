import { expect, it } from 'vitest'
import { bindApi } from '../../src/common/api/endpoint'
import { quickSalesApi } from '../../src/common/api/quickSales'
import { dataOf } from '../../src/common/reply'
import { openApp } from '../../tests/openApp'
import { cancel, isQuickSale, pay, receive, ship } from '../records/order'
import { sendParcel } from '../records/parcels'
import { onlyLine } from '../records/quickSales'

const sum = (values: unknown[]) =>
  values.reduce<number>((total, value) => total + Math.round(Number(value)), 0)

it.each([3, 14, 159])('counts every sale once, whatever users do (%i)', async (seed) => {
  const { services, backend } = await openApp('/pages/home', { as: 'promoter' })
  const { orders, quickSales, users, book } = backend
  const { purchases } = quickSales
  const salesman = users.byId('1004')!
  const place = onlyLine(purchases[0]!.order).shop.address

  let last = seed
  const upTo = (most: number) => (last = (last * 16_807) % 2_147_483_647) % most
  const pick = <Item>(from: Item[]) => from[upTo(from.length)]!
  const skus = ['椴树雪蜜', '贺兰山东麓干红', '和田灰枣'].flatMap((name) => quickSales.goodsNamed(name)!.skus)
  const moves = [
    () => quickSales.sell(users.byId('1001')!, salesman, pick(skus).id, 1 + upTo(7), place),
    () => pay(pick(orders.all.filter(isQuickSale))),
    () => cancel(pick(orders.all.filter(isQuickSale))),
    () => receive(onlyLine(pick(orders.all.filter(isQuickSale))).shop),
    () =>
      quickSales.waitingFor(salesman)[0] &&
      quickSales.stockUp(salesman, pick(quickSales.waitingFor(salesman)), place),
    () => pay(pick(purchases).order),
    () => cancel(pick(purchases).order),
    () => ship(pick(purchases).made, [sendParcel(Date.now())]),
    () => receive(pick(purchases).made),
    () => quickSales.follow(),
  ]
  for (let count = 0; count < 300; count++) pick(moves)()

  const api = bindApi(quickSalesApi, services)
  const paging = { pageNo: 1, pageSize: 1_000 }
  const all = { ...paging, keyword: '', distributionMode: '-1', timeScreening: '-1' }
  const sold = (await dataOf(api.listSales({ ...all, orderStatus: -1 })))!
  const done = (await dataOf(api.listSales({ ...all, orderStatus: 6 })))!
  const pending = (await dataOf(api.listPending(paging)))!
  const lists = [0, 3, 4, 6].map((orderStatus) => dataOf(api.listPurchases({ ...paging, orderStatus })))
  const bought = (await Promise.all(lists)).flatMap((list) => list!)

  expect(await dataOf(api.querySalesStatistics({}))).toMatchObject({ num: sold.length })
  expect(await dataOf(api.queryPurchaseStatistics({}))).toEqual({
    toBeReceivedNum: pending.length,
    inStockNum: bought.length,
  })
  const pieces = sum(sold.map(({ productQuantity }) => productQuantity))
  expect(pieces).toBe(
    sum(pending.map(({ totalBuyNum }) => totalBuyNum)) +
      sum(bought.map(({ productQuantity }) => productQuantity)),
  )
  const earned = book.of('502', 'sales').filter(({ order }) => order?.salesman)
  expect(sum(earned.map(({ amount }) => amount))).toBe(
    sum(done.map(({ actualAmount }) => Number(actualAmount) * 100)),
  )
})
