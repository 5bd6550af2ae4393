import { afterEach, expect, it, vi } from 'vitest'
import type { FlashSale } from '../../src/common/api/home'
import type { GoodsSubmission } from '../../src/common/api/merchantGoods'
import type { Refusal } from '../../src/common/reply'
import { openPaths } from '../../src/common/api/openPaths'
import { createBackend } from '..'
import { mallRequest } from '../mallRequest'
import { fundsChannel } from '../records/book'
import { stockOfStore } from '../records/catalogue/storeStock'
import { cancel, pay, receive, ship } from '../records/order'

afterEach(() => vi.useRealTimers())

/** Sends requests to a fresh stand-in as one of its users or as a guest. */
function openMall(name?: string) {
  const { world, fetch } = createBackend(import.meta.env)
  world.conditions.checksFields = false
  const signIn = (who?: string) => {
    const user = world.users.all.find((person) => person.name === who)
    return user ? world.users.signIn(user) : ''
  }
  const own = signIn(name)
  async function ask<Data = unknown>(path: string, body: object = {}, authorization = own) {
    const reply = await fetch(mallRequest(path, body, authorization))
    return (await reply.json()) as Refusal & { data: Data }
  }
  const goods = (text: string) => {
    const found = world.goods.named(text)
    const [sku] = found?.skus ?? []
    if (!found || !sku) throw new Error(`There are no goods "${text}"`)
    return { ...found, sku }
  }
  return { world, ask, goods, signIn }
}

it('adds deliverable goods to the cart, up to their stock', async () => {
  const { ask, goods, world } = openMall('newcomer')
  const rice = goods('五常稻花香').sku
  rice.stock = 3
  const add = async (repositoryId: string, count: number) =>
    (await ask(openPaths.cart.addCartGoods, { repositoryId, count })).message

  expect(await add(rice.id, 2)).toBe('加入购物车成功')
  expect(await add(rice.id, 2)).toBe('库存不足')
  expect(await add(rice.id, 1)).toBe('加入购物车成功')
  expect(await add(rice.id, 0)).toBe('请选择购买数量')
  expect(await add(goods('草莓奶油蛋糕').sku.id, 1)).toBe('该商品不支持加入购物车')
  expect(await add(goods('提货券专享 土鸡蛋').sku.id, 1)).toBe('该商品不支持加入购物车')
  expect(await add(goods('阳山水蜜桃').sku.id, 1)).toBe('该商品暂不能购买')
  expect(world.carts.of('1005')).toEqual([{ skuId: rice.id, count: 3 }])

  const change = async (afterCount: number) =>
    (await ask('/api/shopcart/modifyCartGoodsCount', { repositoryId: rice.id, afterCount })).success
  expect([await change(4), await change(0), await change(1.5), await change(1)]).toEqual([
    false,
    false,
    false,
    true,
  ])
  expect((await ask(openPaths.cart.getCartCount)).data).toBe(1)
})

it('keeps carts private', async () => {
  const { ask, world } = openMall('newcomer')
  const [line] = world.carts.of('1001')
  const repositoryInfo = JSON.stringify([{ repositoryId: line?.skuId, count: 1 }])
  await ask(openPaths.cart.removeCartGoods, { repositoryInfo, userId: '1001' })
  expect(world.carts.of('1001')).toContain(line)

  const guest = openMall()
  expect(await guest.ask('/api/shopcart/getCartGoods', { userId: '1001' })).toMatchObject({
    success: false,
    code: 1011004,
  })
})

it('returns for each cart line whether it can be bought', async () => {
  const { ask } = openMall('shopper')
  const { data } = await ask<{ products: { canBuy: number }[] }[]>('/api/shopcart/getCartGoods')
  const states = data.flatMap(({ products }) => products.map(({ canBuy }) => canBuy))
  expect(new Set(states)).toEqual(new Set([1, 2, 3, 4, 5]))
})

it('lists all flash sales of the day and shows the current one on the home tab', async () => {
  vi.useFakeTimers({ now: new Date('2026-05-20T09:59:58+08:00'), toFake: ['Date'] })
  const { ask } = openMall()
  const body = { activityId: '1', pageNo: 1, pageSize: 5 }
  const { data } = await ask<{ list: { id: string; endTime: string }[]; total: number }>(
    '/api/common/activity/listActivityTimeFrame',
    body,
  )
  expect(data.total).toBeGreaterThan(5)
  const [over, running, next] = data.list
  expect(over?.endTime).toBe('2026-05-20 07:59:59')
  const shown = async () => {
    const { data } = await ask<FlashSale>('/api/common/activity/list')
    return data.activityProductInfoList[0]?.timeFrameId
  }
  expect(await shown()).toBe(running?.id)
  vi.setSystemTime(new Date('2026-05-20T10:00:00+08:00'))
  expect(await shown()).toBe(next?.id)

  const whole = await ask('/api/common/activity/listActivityTimeFrame', { activityId: '2' })
  expect(whole.data).toMatchObject({ id: '2', type: 0 })
})

it('pages and sorts the goods of a shop', async () => {
  const { ask } = openMall()
  const page = async (pageNum: number) => {
    const body = { id: '501', pageNum, pageSize: 10, type: 'price', desc: 'asc' }
    const { data } = await ask<{ list: { price: string }[]; hasNextPage: boolean }>(
      '/api/common/center/queryShopGoods',
      body,
    )
    return data
  }
  const pages = [await page(1), await page(2), await page(3)]
  expect(pages.map(({ hasNextPage }) => hasNextPage)).toEqual([true, false, false])
  const prices = pages.flatMap(({ list }) => list.map(({ price }) => Number(price)))
  expect(prices).toHaveLength(15)
  expect(prices).toEqual(prices.toSorted((a, b) => a - b))
})

it('gives out a coupon once and lists it where it can be used', async () => {
  const { ask } = openMall('newcomer')
  const receive = async (couponId: string) =>
    (await ask('/api/omryCoupons/userReceive', { couponId, userId: '1005' })).message
  expect(await receive('301')).toBe('领取成功')
  expect(await receive('301')).toBe('您已领取过该优惠券')
  expect(await receive('304')).toBe('优惠券已抢光')

  const usable = async (shopId: string, orderAmount: string, purchaseType = 'REGULAR_PRODUCT') => {
    const body = { storeCoupons: [{ shopId, orderAmount }], couponQueryType: 'AVAILABLE', purchaseType }
    return (await ask<unknown[]>('/api/user/coupons/place-order/list', body)).data.length
  }
  expect(await usable('501', '50.00')).toBe(1)
  expect(await usable('501', '49.99')).toBe(0)
  expect(await usable('502', '50.00')).toBe(0)
  expect(await usable('501', '50.00', 'FLASH_SALE_PRODUCT')).toBe(0)
})

it('adds and removes collected goods for the signed-in user only', async () => {
  const { ask, goods } = openMall('newcomer')
  const productId = goods('红颜草莓').id
  const toggle = () => ask(openPaths.goods.toggleCollect, { productId })
  expect((await toggle()).code).toBe('success')
  expect(
    (await ask('/api/common/product/queryGoodsDetailedTwos', { goods_id: productId })).data,
  ).toMatchObject({
    collection: 1,
  })
  expect((await toggle()).code).not.toBe('success')
  expect((await openMall().ask(openPaths.goods.toggleCollect, { productId })).code).toBe(1011004)
})

it.each([
  ['红富士', '烟台红富士苹果'],
  ['苹果 烟台', '烟台红富士苹果'],
  ['苹果烟台', '烟台红富士苹果'],
  ['t恤 重磅', '260克重磅纯棉T恤'],
  ['女装', '法式碎花连衣裙'],
])('finds goods by "%s"', async (goodsName, name) => {
  const { ask } = openMall()
  const { data } = await ask<{ list: { name: string }[] }>('/api/index/product/queryGoodsName', { goodsName })
  expect(data.list[0]?.name).toContain(name)
})

/** An order from the confirmation page. */
const orderOf = (shopId: string, goodsList: { goodsId: string; quantity: number }[], changes: object) => ({
  goodsList: JSON.stringify(goodsList),
  buyerMessage: '',
  vor: 0,
  wexaVor: 0,
  oneType: 0,
  paymentChannel: '1',
  remark: '3',
  sellGroupType: '16',
  wlStatus: '0',
  isPubGoods: '0',
  sourceShopId: shopId,
  shopId,
  orderSource: 'KELVO_APP',
  ...changes,
})

it('sells no goods of a closed shop', async () => {
  const { ask, goods, world } = openMall('shopper')
  const { id, shopId, sku } = goods('烟台红富士苹果')
  const addressId = world.addresses.of('1001')[0]!.id
  const find = () => ask<{ list: { id: string }[] }>('/api/common/center/queryShopGoods', { id: shopId })
  const ordered = orderOf(shopId, [{ goodsId: sku.id, quantity: 1 }], { shippingAddressId: addressId })
  const order = () => ask(openPaths.orders.createMemberOrder, ordered)
  expect((await find()).data.list.map((each) => each.id)).toContain(id)
  world.shops.byId(shopId)!.disabled = true
  expect((await find()).data.list).toEqual([])
  expect((await order()).message).toBe('大山鲜果行已停止营业')
  const inRoom = {
    roomNumber: '880101',
    productId: id,
    repositoryId: sku.id,
    quantity: '1',
    totalPrice: sku.price / 100,
    anchorId: 'L1002',
    buyerMessage: '',
    wlStatus: '0',
    addressId,
  }
  expect((await ask(openPaths.orders.createLiveOrder, inRoom)).message).toBe('大山鲜果行已停止营业')
  world.shops.byId(shopId)!.disabled = false
  expect((await order()).success).toBe(true)
})

it('lets a franchise store spend its funds only on purchases', async () => {
  const { ask, goods, world } = openMall('franchise')
  const { shopId, sku } = goods('五常稻花香')
  const order = orderOf(shopId, [{ goodsId: sku.id, quantity: 1 }], {
    shippingAddressId: world.addresses.of('1003')[0]!.id,
    paymentChannel: fundsChannel,
  })
  expect((await ask(openPaths.orders.createMemberOrder, order)).message).toBe('货款余额只能用于进货')
})

it("adds a franchise store's purchases to its stock, whatever the supplier changes meanwhile", async () => {
  const { ask, goods, world } = openMall('franchise')
  const rice = goods('门店直供 五常大米')
  const [address] = world.addresses.of('1003')
  const buy = async (quantity: number) =>
    ask<{ order_num: string }>(
      openPaths.orders.createMemberOrder,
      orderOf(rice.shopId, [{ goodsId: rice.sku.id, quantity }], {
        remark: '5',
        sellGroupType: '17',
        isPubGoods: '2',
        shippingAddressId: address?.id,
      }),
    )
  expect((await buy(4)).message).toContain('最少购买5件')
  rice.sku.price = 19_900
  rice.sku.marketPrice = 21_900
  const { order_num: number } = (await buy(6)).data
  const order = world.orders.byNumber(number)!
  const own = () =>
    stockOfStore(world.goods, '502').find(({ suppliedBy }) => suppliedBy?.goodsId === rice.id)!
  const before = own().skus[0]!.stock

  pay(order)
  ship(order.shops[0]!, [])
  expect(own().skus[0]!.stock).toBe(before)
  Object.assign(rice.sku, { id: 'other', name: '一箱', price: 29_900 })
  world.goods.remove(world.goods.byId(rice.id)!)
  expect([receive(order.shops[0]!), receive(order.shops[0]!)]).toEqual([true, false])
  expect(own().skus[0]).toMatchObject({ stock: before + 6, price: 19_900, marketPrice: 21_900 })
})

it('keeps stock, carts and orders consistent while a shop changes its goods', async () => {
  const { ask, goods, world } = openMall('merchant')
  const { id: productId, name: formerName, sku, pictures, typeId } = goods('云南高山蓝莓')
  const record = world.goods.byId(productId)!
  const [kept, dropped] = record.skus
  world.carts.of('1005').push({ skuId: sku.id, count: 1 }, { skuId: dropped!.id, count: 1 })
  const address = { consigneeName: '', consigneePhone: '', province: '', city: '', county: '', detailed: '' }
  const lines = [{ goods: record, sku, count: 2, price: sku.price, from: sku }]
  const order = world.orders.place({ buyer: world.users.byId('1005')!, kind: 0, channel: 1, lines, address })
  if (typeof order === 'string') throw new Error(order)

  const change = async (count: number, ...names: string[]) => {
    record.state = 'off'
    const row = { cost_price: '10.00', price: '33.00', personal_price: '40.00', count }
    const value = names.map((name) => ({ spec_value_name: name, spec_value_Id: '' }))
    const { message } = await ask('/api/center/updateGoods', {
      productId,
      productTypeId: typeId,
      name: '高山蓝莓',
      image_url: pictures[0],
      detail: '<p>新鲜</p>',
      deliveryType: '2',
      goodsSpecFormat: JSON.stringify([{ spec_name: '规格', spec_Id: '', type: 'text', value }]),
      repositoryList: JSON.stringify(
        value.map((each) => ({ ...row, productName: each.spec_value_name, goodsSpecFormat: [each] })),
      ),
    } satisfies Partial<GoodsSubmission>)
    return message
  }
  expect(await change(2.5, kept!.name)).toBe('您有未填写的规格参数或填写正确的规格参数')
  expect(await change(50, kept!.name)).toBe('已提交审核')
  expect(await change(50, kept!.name, '整箱')).toBe('已提交审核')
  expect(world.carts.of('1005')).toEqual([{ skuId: sku.id, count: 1 }])

  cancel(order)
  expect(record.skus.map(({ name, stock }) => [name, stock])).toEqual([
    [kept!.name, 52],
    ['整箱', 50],
  ])
  expect(order.shops[0]!.lines[0]).toMatchObject({ goods: { name: formerName }, price: lines[0]!.price })
})

it('shows a purchase only to its store and supplier, and lets no other shop change the goods', async () => {
  const { ask, world } = openMall('merchant')
  const purchases = world.orders.all.filter(({ isPurchase }) => isPurchase).flatMap(({ shops }) => shops)
  const { id, serialNumber } = purchases.find(({ state }) => state === 3)!
  const { id: productId, skus } = world.goods.supplied('青汁粉')!
  const repositoryId = skus[0]!.id
  const { number: afterSaleNo } = world.afterSales.all.find(({ order }) => order.isPurchase)!

  const requests: [path: string, body: object | string][] = [
    ['/api/appAchievement/appPurchaseOrderDetail', id],
    ['/api/supplier/order/queryOrderDetail', { serialNumber }],
    [openPaths.myShop.deliverOrder, { orderId: id, emsId: '1', emsNum: 'SF1234567' }],
    ['/api/green-sales/cancel', { afterSaleNo }],
    ['/api/goods/goodShelf', { productId, soldOut: 0, goodsType: 'supply' }],
    ['/api/goods/salesSetup', { repositoryId, canBuy: 0 }],
    ['/api/goods/repositorySetUp', [{ repositoryId, count: 0 }]],
  ]
  for (const [path, body] of requests)
    expect([path, (await ask(path, body as object)).success]).toEqual([path, false])
  expect((await ask('/api/supplier/order/pageSupplierOrder')).data).toMatchObject({ list: [], total: 0 })
})

it('lists everything that a store has to ship or hand over, however buyers found it', async () => {
  const { ask, goods, world, signIn } = openMall('shopper')
  const [washing, honey, rice] = ['植萃洗护套装', '椴树雪蜜', '五常稻花香'].map(goods)
  const [own, quick] = [washing!, honey!].map(({ id }) =>
    stockOfStore(world.goods, '502').find(({ suppliedBy }) => suppliedBy?.goodsId === id)!,
  )
  const { id: shippingAddressId, name: addressName, phone: addressPhone } = world.addresses.of('1001')[0]!
  const order = (skus: { id: string }[], wlStatus: '0' | '1') => {
    const { shopId } = world.goods.bySku(skus[0]!.id)!.goods
    const lines = skus.map(({ id }) => ({ goodsId: id, quantity: 1 }))
    const contact = wlStatus === '1' && { addressName, addressPhone }
    return ask<{ order_num: string }>(
      openPaths.orders.createMemberOrder,
      orderOf(shopId, lines, { isPubGoods: '7', wlStatus, shippingAddressId, ...contact }),
    )
  }

  // The store ships one order and hands over the other at its counter.
  expect((await order([own!.skus[0]!], '1')).message).toMatch('不支持自提')
  expect((await order([quick!.skus[0]!], '0')).message).toMatch('仅支持自提')
  const together = await order([rice!.sku, own!.skus[0]!], '0')
  const fetched = await order([quick!.skus[0]!], '1')
  for (const { data } of [together, fetched]) pay(world.orders.byNumber(data.order_num)!)
  expect(world.orders.byNumber(together.data.order_num)!.shops.map(({ kind }) => kind)).toEqual([0, 7])

  const store = signIn('franchise')
  const toSend = await ask('/api/store/order/pageStoreIntegralOrder', { pageNum: 1, pageSize: 1 }, store)
  expect(toSend.data).toMatchObject({ list: [{ productName: own!.name, isPubGoods: 7, shippingState: 3 }] })
  const waiting = { shopId: '502', isPubGoods: 6, refund: 0, status: 4 }
  const toHandOver = await ask('/api/NewVrelOrder/listYmOrderNew', { ...waiting, pageSize: 1 }, store)
  expect(toHandOver.data).toMatchObject({ list: [{ orderNumber: fetched.data.order_num }] })
})

it('lets a store change its stock only by buying and selling', async () => {
  const { ask, world } = openMall('franchise')
  const { id, skus } = stockOfStore(world.goods, '502').find(({ state }) => state === 'off')!
  const repositoryId = skus[0]!.id
  const repositoryDetails = [{ repositoryId, count: 5 }]
  for (const [path, body] of [
    ['/api/goods/repositorySetUp', repositoryDetails],
    ['/api/repository/updateCount', { productId: id, repositoryDetails }],
    ['/api/productSpec/deleteProduct', { id }],
  ] as const)
    expect([path, (await ask(path, body)).message]).toEqual([path, '商品不存在'])
  expect((await ask('/api/goods/salesSetup', { repositoryId, canBuy: 0 })).success).toBe(true)
})
