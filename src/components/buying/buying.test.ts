import { describe, expect, it } from 'vitest'
import { readAddress, type Query } from '@/kit'
import type { GoodsRecord, GoodsStock, SkuRecord } from '@/common/api/goods'
import { readGoodsVisit } from '../goods/goodsVisit'
import type { Goods } from '../goods/useGoods'
import { orderOf, skusOf } from './goodsOrder'
import { saleState } from './saleState'
import { quantityFault } from './sku'

const sku: SkuRecord = {
  id: '1201',
  count: 8,
  price: '29.90',
  cost_price: '20.00',
  can_buy: 1,
  buy_min_quantity: 2,
  img: '/sku.png',
  product_image_url: '/sku-large.png',
  product_detail_group_name: '5斤',
  shop_id: '501',
  product_id: '12',
  product_name: '苹果',
}
const record: GoodsRecord = {
  id: '12',
  name: '苹果',
  productImages: [
    { id: '1', imageUrl: '/video.mp4', mediaTypeEnum: 'VIDEO' },
    { id: '2', imageUrl: '/a.png', mediaTypeEnum: 'IMAGE' },
  ],
  productImg: '/b.png,/c.png',
  image_url: '/a.png',
  shop: { id: '500', name: '果行', address: '果都路18号', phone: '', logoUrl: '' },
  customer_service_phone: '',
  delivery_type: '1,2',
  collection: 0,
  sold_out: 1,
  can_buy: 1,
  mapComments: [],
  detail: '',
  productType: 0,
  product: '12',
}
const flashRecord: GoodsRecord = {
  ...record,
  id: '77',
  name: undefined,
  productName: '秒杀苹果',
  seckillQuantity: 3,
  seckillPrice: 1990,
  productId: '1201',
  productDetailGroupName: '5斤',
}

const stockOf = (...repository: SkuRecord[]): GoodsStock => ({
  repository,
  collection: 0,
  limit: 0,
  sales_volume: 0,
  realSales: 0,
  salesSwitch: 1,
  videoImg: '',
  aiVideoUrl: '',
})

function goodsBy(query: Query, overrides: Partial<Goods> = {}): Goods {
  const flash = 't' in query && { record: flashRecord, stock: undefined }
  return {
    visit: readGoodsVisit({ id: '12', ...query }),
    record,
    stock: stockOf(sku),
    supportsPoints: false,
    ...flash,
    ...overrides,
  }
}

describe('the order data of selected goods', () => {
  const buy = (goods: Goods, quantity = 2) => orderOf(goods, goods.record!, skusOf(goods)[0]!, quantity)

  it.each<[string, Query, string]>([
    ['ordinary goods', {}, '/pages_user/order/determineOrder?isPubGoods=0&productType=0&goods_id=12'],
    [
      'goods from a list without types',
      { productType: 'null', salesModeId: 'undefined' },
      '/pages_user/order/determineOrder?isPubGoods=0&productType=0&goods_id=12',
    ],
    [
      'voucher goods',
      { productType: '1', salesModeId: '4' },
      '/pages_user/order/determineOrder?isPubGoods=1&productType=1&goods_id=12',
    ],
    [
      "a shop's own goods",
      { goodsType: '1', productType: '0', salesModeId: '1' },
      '/pages_user/order/determineOrder?isPubGoods=7&productType=0&goods_id=12',
    ],
    [
      "a live anchor's goods, shared or not",
      { uid: '9', salesModeId: '1' },
      '/pages_user/order/determineOrder?uid=9&goods_id=12',
    ],
    [
      'goods sold directly, recommended by a salesperson',
      { productType: '3', salesmanId: '8', uid: '9' },
      '/pages_service/goodProductsZone/confirmOrder?salesmanId=8&productType=3',
    ],
    [
      'goods sold directly',
      { productType: '3' },
      '/pages_service/goodProductsZone/confirmOrder?salesmanId=&productType=3',
    ],
    ['a flash sale', { t: '2', d: '1', m: '5' }, '/pages_user/order/determineOrder?goods_id=12'],
  ])('opens the right confirmation page for %s', (_, query, page) =>
    expect(buy(goodsBy(query)).page).toBe(page),
  )

  it('contains the selected specification', () => {
    expect(buy(goodsBy({ type: 'one' })).data).toEqual({
      type: 1,
      productType: '0',
      isSharedGoods: 0,
      buyMinQuantity: 2,
      skuData: [
        {
          shop_id: '501',
          name: '果行',
          address: '果都路18号',
          arr: [
            {
              goodsid: '1201',
              id: '12',
              img: '/sku.png',
              tit: '苹果',
              g: '5斤',
              price: '29.90',
              skuNum: 2,
              count: 8,
              is_one: 1,
              delivery_type: '1,2',
            },
          ],
        },
      ],
    })
  })

  it('takes the shop from the specification when the goods have no shop record', () => {
    const { data } = buy(goodsBy({}, { record: { ...record, shop: undefined } }))
    expect(data.skuData).toMatchObject([{ shop_id: '501', name: '', address: '' }])
  })

  it('contains the price, stock and time frame of a flash sale', () => {
    const { data } = buy(goodsBy({ t: '2', d: '1', m: 'null' }))
    expect(data).toMatchObject({ productType: '2', activityTimeId: 'null', skuData: [{ shop_id: '500' }] })
    expect(data.skuData[0]?.arr[0]).toMatchObject({
      goodsid: '1201',
      id: '77',
      tit: '秒杀苹果',
      gui: '5斤',
      price: '19.90',
      count: 3,
      img: '/a.png',
    })
  })

  it('orders an offer without specifications as it is', () => {
    const offer = goodsBy(
      { type: '10' },
      { record: flashRecord, stock: { ...stockOf(), repository: undefined } },
    )
    expect(buy(offer)).toMatchObject({
      page: '/pages_user/order/determineOrder?goods_id=12',
      data: { skuData: [{ arr: [{ price: '19.90', goodsid: '1201' }] }] },
    })
  })
})

it.each<[string, Goods, ReturnType<typeof saleState>]>([
  ['a response is missing', goodsBy({}, { stock: undefined }), 'loading'],
  ['the shop has stock', goodsBy({}), 'open'],
  [
    'only another specification is in stock',
    goodsBy({}, { stock: stockOf({ ...sku, count: 0 }, sku) }),
    'open',
  ],
  ['the stock is unknown', goodsBy({}, { stock: stockOf({ ...sku, count: undefined }) }), 'open'],
  ['nothing is in stock', goodsBy({}, { stock: stockOf({ ...sku, count: 0 }) }), 'soldOut'],
  ['there are no specifications', goodsBy({}, { stock: stockOf() }), 'soldOut'],
  ['the sale has not started', goodsBy({}, { record: { ...record, can_buy: 0 } }), 'coming'],
  [
    'shared goods do not wait for a sale',
    goodsBy(
      { salesModeId: '1' },
      { record: { ...record, can_buy: 0 }, stock: stockOf({ ...sku, can_buy: 0 }) },
    ),
    'open',
  ],
  ['the shop has stopped the sale', goodsBy({}, { stock: stockOf({ ...sku, can_buy: 0 }) }), 'soldOut'],
  [
    'a live room sells them on',
    goodsBy({ uid: '7', roomNumber: '88' }, { stock: stockOf({ ...sku, can_buy: 0 }) }),
    'open',
  ],
  ['a flash sale has reserved them', goodsBy({}, { record: { ...record, seckillQuantity: 4 } }), 'soldOut'],
  ['a flash sale is running', goodsBy({ t: '2' }), 'open'],
  [
    'a flash sale has sold out',
    goodsBy({ t: '2' }, { record: { ...flashRecord, seckillQuantity: 0 } }),
    'soldOut',
  ],
])('returns the right state when %s', (_, goods, state) => expect(saleState(goods, 'within')).toBe(state))

it.each([
  [0, '请输入正确的购买数量'],
  [-1, '请输入正确的购买数量'],
  [1.5, '请输入正确的购买数量'],
  [Number.NaN, '请输入正确的购买数量'],
  [6, '大于库存数量'],
  [5, undefined],
])('refuses a quantity of %d with 5 in stock', (quantity, fault) =>
  expect(quantityFault(quantity, 5)).toBe(fault),
)

it.each<[Query, string]>([
  [{ id: '12', productType: '1', salesModeId: '4' }, 'id=12'],
  [{ id: '12', productType: '0', salesModeId: '1' }, 'id=12&salesModeId=1'],
  [{ id: '12', t: '2', d: '1' }, 'id=12&t=2&d=1&m=null'],
  [{ id: '12', uid: '9' }, 'id=12&uid=9'],
  // Goods opened by a QR code are shared by their own parameters, not as a nested `scene`.
  [{ scene: 'id=12&t=2&d=0&m=5' }, 'id=12&t=2&d=0&m=5'],
])('shares %o as %s', (query, shared) => {
  const visit = readGoodsVisit(query)
  expect(visit.shareQuery).toBe(shared)
  expect(readGoodsVisit(readAddress(`/?${shared}`).query)).toMatchObject({
    id: visit.id,
    flashSale: visit.flashSale,
  })
})
