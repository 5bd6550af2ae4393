/*
 * Checks what one user can learn or change of another's data by sending requests to a fresh
 * backend and reading the replies. Tests open the backend through `openMall`, look up the ids they
 * need in the returned `world`, and ask as the chosen user. `ask` signs that user in for each
 * request and returns the raw reply followed by its decrypted data, so one text search covers
 * both. Changes made by a request stay in that `world`, so later requests of the same test build
 * on them.
 */
import { expect, it } from 'vitest'
import { createBackend } from '.'
import { createCipher } from './cipher'
import { mallRequest } from './mallRequest'
import { mall, mall2 } from './servers'

/** Sends requests to a fresh stand-in as one of its users. */
function openMall(name: string) {
  const { world, fetch } = createBackend(import.meta.env)
  // With the check on, routes that declare their fields would refuse bodies with unknown fields
  // before their own access check ran, and the tests would prove nothing about access.
  world.conditions.checksFields = false
  const user = world.users.all.find((person) => person.name === name)!
  const cipher = createCipher(import.meta.env)
  async function ask(path: string, body: object) {
    // An earlier request may have signed the user out.
    const reply = await fetch(mallRequest(path, body, world.users.signIn(user)))
    const text = await reply.text()
    // Only `data` sent as a text is captured. `open` returns an empty text for what it cannot
    // decrypt, so plain replies come back unchanged.
    const [, sealed = ''] = /"data":"([^"]+)"/.exec(text) ?? []
    return text + cipher.open(sealed)
  }
  return { world, user, ask }
}

it("refuses access to other users' records", async () => {
  const { world, user, ask } = openMall('newcomer')
  const others = world.users.all.filter((each) => each !== user)
  const [order] = world.orders.of(world.users.byId('1001')!)
  const [purchase] = world.orders.all.filter(({ isPurchase }) => isPurchase)
  // Routes read the same id under different names, so each body carries the values of one shop's
  // part of an order under several of them.
  const named = [order, purchase].flatMap((each) =>
    each!.shops.map(({ id, serialNumber, shopId }) => ({
      id,
      orderId: id,
      orderDetailId: id,
      shopId,
      supplierId: shopId,
      userId: each!.buyer.userId,
      serialNumber,
      orderNo: serialNumber,
      orderNumber: serialNumber,
      mainOrderNum: each!.number,
    })),
  )
  const { id: applicationId } = world.shops.ofOwner('1007')!
  const people = others.map(({ userId, phone }) => ({
    id: userId,
    userId,
    user_Id: userId,
    registerPhone: phone,
  }))
  // Values that must not turn up in a reply. The filter at the end is needed because an empty text
  // is contained in every reply and would be reported as a leak everywhere.
  const secrets = [
    ...others.flatMap((each) => [world.bankCards.of(each)?.number, world.corporateCards.of(each)?.number]),
    ...others
      .filter(({ name }) => ['shopper', 'promoter', 'applicant'].includes(name!))
      .map(({ phone }) => phone),
    ...world.shops.all.map(({ idCardNumber }) => idCardNumber),
    ...others.flatMap(({ userId }) => world.addresses.of(userId).map(({ detailed }) => detailed)),
  ].filter((each): each is string => Boolean(each))
  const routes = [...mall.routes, ...mall2.routes]
  const paths = new Set(routes.filter(({ method }) => method === 'POST').map(({ path }) => path))
  const state = () =>
    JSON.stringify(
      world.orders.all.map(({ cancelled, shops }) => [cancelled, shops.map((s) => [s.state, s.address])]),
    )
  // Taken before the first request, since a reply alone would not show that another user's order
  // was cancelled or its address changed.
  const before = state()
  // Collected rather than asserted one by one, so that a failure lists each path and body
  // concerned.
  const leaks: string[] = []
  for (const path of paths)
    for (const body of [
      ...named,
      ...people,
      { id: applicationId, shopId: applicationId },
      { afterSaleNo: world.afterSales.all[0]?.number },
    ]) {
      const reply = await ask(path, body)
      const found = secrets.filter((secret) => reply.includes(secret))
      if (found.length) leaks.push(`${path} ${JSON.stringify(body)}: ${found.join()}`)
    }
  expect(leaks).toEqual([])
  expect(state()).toBe(before)
})

it.each([
  ['newcomer', '/api/mobile/pay/bank/supplier', { shopId: '516' }, '仅加盟店可以支付货款'],
  ['franchise', '/api/mobile/pay/bank/supplier', { shopId: '501' }, '供应商不存在'],
  ['franchise', '/api/mobile/business-application/detailByShopId', { id: '601' }, '企业不存在'],
  ['merchant', '/api/shop/promote/getShop', { registerPhone: '13800000006' }, '仅加盟店可以邀请店铺'],
])('refuses %s requests that are not for them: %s', async (name, path, body, refusal) => {
  expect(await openMall(name).ask(path, body)).toContain(refusal)
})

it('invalidates an SMS code after wrong guesses', async () => {
  const { world, ask } = openMall('newcomer')
  const phone = '13800000001'
  const code = world.smsCodes.send(phone)!
  const signIn = (password: string) => ask('/api/common/smsLogin', { phone, password })
  for (let tries = 0; tries < 5; tries++) expect(await signIn('000000')).toContain('验证码错误')
  // Even the right code is refused now, because five wrong guesses have used it up.
  expect(await signIn(code)).toContain('请重新获取')
})

it('sells no goods changed by a supplier before the mall has reviewed them', async () => {
  const { world, ask } = openMall('supplier')
  const goods = world.goods.supplied('青汁粉')!
  const { id: productId, typeId: productTypeId, delivery: deliveryType } = goods
  const prices = { cost_price: '1', price: '999', personal_price: '999', count: 9 }
  // Shared by the specification and the stock row below, so that the row refers to a value that
  // exists.
  const value = [{ spec_value_name: '一盒', spec_value_Id: '' }]
  const changed = {
    productId,
    productTypeId,
    deliveryType,
    name: '神药',
    image_url: '/a.png',
    detail: '包治百病',
    goodsSpecFormat: JSON.stringify([{ spec_name: '规格', spec_Id: '', type: 'text', value }]),
    repositoryList: JSON.stringify([{ productName: '一盒', goodsSpecFormat: value, ...prices }]),
  }
  await ask('/api/goods/goodShelf', { productId, soldOut: 0 })
  expect(await ask('/api/center/updateGoods', changed)).toContain('已提交审核')
  expect(await ask('/api/goods/goodShelf', { productId, soldOut: 1 })).toContain('未通过审核')
})

it('shows purchase prices to stores that can buy, and to no shopper', async () => {
  async function tells(name: string) {
    const { world, ask } = openMall(name)
    const { id: goods_id } = world.goods.supplied('青汁粉')!
    return (await ask('/api/common/product/queryGoodsSalesVolumes', { goods_id })).includes('cost')
  }
  // The store's `true` shows that the searched word does occur in replies, so the shopper's
  // `false` means something.
  expect([await tells('franchise'), await tells('shopper')]).toEqual([true, false])
})
