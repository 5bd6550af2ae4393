import { describe, expect, it } from 'vitest'
import { willChoose } from '@/kit'
import { cancel } from '../../../backend/records/order'
import { openApp } from '../../../tests/openApp'

const page = '/pages_user/order/detail'

/** Opens the shop's first order in this state, either received or placed by the shop. */
async function open(as: 'merchant' | 'franchise', state: number, listed: object = {}) {
  const app = await openApp('/pages_login/agree', { as, stored: { playedPhone: { permissions: {} } } })
  const isOwn = { merchant: { shopId: '501' }, franchise: { shopId: '516' } }[as]
  const shop = app.backend.orders.all
    .flatMap(({ shops }) => shops)
    .find((each) => each.shopId === isOwn.shopId && each.state === state)!
  app.services.$common.routerJump(page, 'navigateTo', { data: { id: shop.id, isPubGoods: 0, ...listed } })
  await app.at(page)
  await app.see('订单信息')
  return { ...app, shop }
}

describe("the shop's order page", () => {
  it("ships an order and tracks the parcel with the recipient's phone number", async () => {
    const { tap, at, back, shop, flipSwitch, see, requests } = await open('merchant', 3)
    await tap('去发货')
    await at(`/pages_shop/myShop/utilities/userOrder/sendGoods?id=${shop.id}&type=1`)
    flipSwitch('商家发货')
    await back()
    await see('更改物流')
    await tap('查看物流')
    await see('商家已发货，包裹等待揽收')
    const request = requests.findLast(({ path }) => path.endsWith('/getLogisticsByShipNumber'))
    const phone = shop.address.consigneePhone.slice(-4)
    expect(JSON.parse(request!.body)).toEqual({ shipNumber: `${shop.parcels[0]!.number}:${phone}` })
  })

  it('shows the refund state from the refund list', async () => {
    const { see } = await open('merchant', 5, { currTabInd: 4, orderStatus: 8 })
    await see('申请退款')
  })

  it("adds goods to a franchise store's stock only after the server confirms", async () => {
    const listed = { isPubGoods: 2, isSharedGoods: 2 }
    const { tap, see, gone, shop, back, services } = await open('franchise', 4, listed)
    expect(document.body.textContent).not.toContain('复制信息')
    shop.state = 3
    await tap('确认收货')
    await tap('确定')
    await see('该订单不能确认收货')
    await gone('确认收货')
    shop.state = 4
    await back()
    services.$common.routerJump(page, 'navigateTo', { data: { id: shop.id, ...listed } })
    await tap('确认收货')
    await tap('确定')
    await see('入仓成功')
    await gone('确认收货')
    expect(shop.state).toBe(5)
  })

  it('does not pay for an order that was cancelled elsewhere', async () => {
    const listed = { orderStatus: 0, isPubGoods: 2, isSharedGoods: 2 }
    const { tap, at, see, gone, shop, backend } = await open('franchise', 0, listed)
    await tap('订单支付')
    await tap('银行卡快捷支付')
    cancel(backend.orders.ofShop(shop.id)!.order)
    await tap('去支付')
    await gone('去支付')
    await gone('订单支付')
    await see('订单已取消')
    await tap('查看全部订单')
    await at('/pages_shop/myShop/franchiseStoreTools/purchasingOrder/index')
  })

  it("hands over an order after scanning the buyer's code", async () => {
    const { tap, fill, back, services, at, see, gone, shop, backend } = await open('merchant', 3)
    backend.orders.ofShop(shop.id)!.order.pickUp = true
    shop.state = 4
    await back()
    services.$common.routerJump(page, 'navigateTo', { data: { id: shop.id } })
    await see('待提货')
    await see('待自提')

    willChoose('允许')
    for (const [code, leadsTo] of [
      ['https://example.com', page],
      [JSON.stringify({ orderId: shop.id }), `/pages_shop/myShop/scan/verifySell?orderId=${shop.id}`],
    ] as const) {
      await tap('核销')
      await fill('二维码内容', code)
      await tap(document.querySelector('.scanner button[type=submit]')!)
      await gone('扫一扫')
      await at(leadsTo)
    }
  })
})
