import { expect, it } from 'vitest'
import { getStored } from '@/common/stored'
import { openApp } from '../../../tests/openApp'
import { purchaseOffer } from '../../../tests/tour/records'

it('passes the purchase of a franchise store to its order', async () => {
  const { see, tap, fill, at, services, backend } = await openApp('/pages/seeding', { as: 'franchise' })
  const offer = purchaseOffer(backend)
  const [first, second] = offer.repository
  second!.count = 8
  services.$common.routerJump('/pages_goods/shopdetail', 'navigateTo', { data: offer })
  await see('宝贝详情')
  await tap('立即购买')
  await see(`库存:${first!.count - 1}件`)
  await tap(second!.product_detail_group_name)
  await fill('数量', '3')
  await see('库存:5件')
  await tap('确认进货')
  await at('/pages_user/order/determineOrder')
  // Franchise stores get a discount on green goods.
  await see(/享折扣9.5折/)
  expect(getStored('skuData')).toMatchObject({
    isPubGoods: '2',
    isFirmGood: true,
    skuData: [{ arr: [{ goodsid: second!.id, price: second!.cost_price, count: 8, skuNum: 3 }] }],
  })
})

it("uses the mall's price instead of the list's", async () => {
  const { see, tap, at, services, backend } = await openApp('/pages/seeding', { as: 'franchise' })
  const offer = purchaseOffer(backend)
  const [first] = offer.repository
  const cheaper = { ...offer, name: '特价', repository: [{ ...first, cost_price: '0.01' }] }
  services.$common.routerJump('/pages_goods/shopdetail', 'navigateTo', { data: cheaper })
  await see('宝贝详情')
  await tap('立即购买')
  await tap('确认进货')
  await at('/pages_user/order/determineOrder')
  const line = { goodsid: first!.id, price: first!.cost_price, tit: offer.name }
  expect(getStored('skuData')).toMatchObject({ skuData: [{ arr: [line] }] })
})

it('sells goods from a link, which only contains their id', async () => {
  const { see, tap, at, services, backend } = await openApp('/pages/seeding', { as: 'franchise' })
  const { goods_id, repository, ...offer } = purchaseOffer(backend)
  const data = encodeURIComponent(JSON.stringify({ goods_id, name: '特价' }))
  services.$common.routerJump(`/pages_goods/shopdetail?data=${data}`)
  await see(offer.name)
  await tap('立即购买')
  await tap('确认进货')
  await at('/pages_user/order/determineOrder')
  const [sku] = repository
  const line = { id: goods_id, goodsid: sku!.id, price: sku!.cost_price, tit: offer.name }
  expect(getStored('skuData')).toMatchObject({ skuData: [{ shop_id: offer.shop_id, arr: [line] }] })
})
