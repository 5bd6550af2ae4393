/*
 * Tests the market through its HTTP routes: who may sign in, what happens to a release during a
 * payment, and whether goods and money still add up after random trading. `openMarket` builds a
 * fresh backend, and `enter` signs a user in and returns an `ask` function bound to their token.
 * The long test draws an action from `moves` and a trader for each of 200 rounds and checks the
 * units after every round. Money is compared once at the end.
 */
import { expect, it } from 'vitest'
import type { Listing, MarketGoodsDetail } from '../../src/common/api/promotionMarket'
import type { PickupDetail, PickupGoodsItem, PickupRecord } from '../../src/common/api/promotionPickUps'
import type { ReleasableGoods, Release } from '../../src/common/api/promotionStock'
import type {
  GoodsBalanceEntry,
  MarketBalance,
  TransferOutRecord,
} from '../../src/common/api/promotionWallet'
import { $encryptParamsText, signParams } from '../../src/common/cipher'
import type { ApiEnvelope } from '../../src/common/reply'
import { createBackend } from '..'
import { createCipher } from '../cipher'
import { numbersFrom } from '../records/catalogue/chance'
import { flipSwitch } from '../switches/page'
import type { Account } from './accounts'
import { marketOf } from './marketOf'
import type { Market } from './records'
import { seededPassword } from './seeds'

const cipher = createCipher(import.meta.env)

/** Users who trade in the market of a fresh stand-in. */
function openMarket() {
  // Each call creates its own backend, so tests do not share accounts, listings or stock.
  const { world, fetch } = createBackend(import.meta.env)
  world.conditions.checksFields = false
  const market = marketOf(world)

  // Signs the body and passes the request straight to the backend's `fetch`. The idempotency
  // header is added only for a non-empty key. The return type promises `data` even for refusals,
  // so tests must look at `success` or allow for a missing value.
  async function send<Data>(path: string, body: object, token = '', key = '') {
    const headers = {
      'content-type': 'application/json',
      authorization: token,
      'x-signature': signParams(body),
      ...(key && { 'idempotency-key': key }),
    }
    const address = `http://mall/servers/promotion${path}`
    const reply = await fetch(new Request(address, { method: 'POST', headers, body: JSON.stringify(body) }))
    return (await reply.json()) as ApiEnvelope<Data> & { data: Data }
  }

  async function enter(name: string) {
    const user = world.users.all.find((person) => person.name === name)!
    const vrelToken = world.users.signIn(user)
    // Goes through the real login, with the phone encrypted and the reply decrypted, instead of
    // issuing a market token directly.
    const reply = await send<string>('/api/common/login/loginFromVREL', {
      phone: $encryptParamsText(user.phone),
      vrelToken,
    })
    const { token } = JSON.parse(cipher.open(reply.data)) as { token: string }
    const account = market.accounts.of(user)
    // The body is spread after the default `userId`, so a test can replace the id. With `userId:
    // undefined` the field disappears from the JSON altogether.
    const ask = <Data>(path: string, body: object = {}, key = '') =>
      send<Data>(path, { userId: account.id, ...body }, token, key)
    return { account, ask }
  }
  return { world, market, send, enter }
}
type Trader = Awaited<ReturnType<ReturnType<typeof openMarket>['enter']>>

it('refuses sign-ins by phone number alone, and access to other accounts', async () => {
  const { market, send, enter, world } = openMarket()
  // Relies on the market having at least one account before anybody signs in.
  const [promoter] = market.accounts.all
  const path = '/api/common/login/loginFromVREL'
  const phone = $encryptParamsText(promoter!.user.phone)
  // The right phone number without a token must fail.
  expect((await send(path, { phone })).code).toBe(1011004)
  // A valid token of another user must not open the account that belongs to the phone number.
  const stranger = world.users.signIn(world.users.byPhone('13800000005')!)
  expect(await send(path, { phone, vrelToken: stranger })).toMatchObject({
    success: false,
    message: '手机号与登录账号不一致',
  })
  const { ask } = await enter('newcomer')
  // The newcomer's own token is sent with the promoter's account id, which `own` has to refuse.
  expect((await ask('/api/trade/selectWalletInfo', { userId: promoter!.id })).success).toBe(false)
})

it('keeps a release in the list while a buyer is paying for its last units', async () => {
  const { market, enter } = openMarket()
  const [seller, buyer] = [await enter('promoter'), await enter('shopper')]
  // Owners are compared as objects. This works because `accounts.of` returns the existing account
  // instead of a copy.
  const listing = market.listings.findLast(({ owner }) => owner === seller.account)!
  // Orders everything that is left directly in the market and never pays, which holds the release
  // in the state under test.
  market.ask({ listing, buyer: buyer.account, count: market.leftOf(listing), channel: 2 })
  const { data } = await seller.ask<{ list: Release[] }>('/api/trade/selectRevokeTradeDetailLw')
  expect(data.list[0]!.serial_number).toBe(listing.number)
  expect(
    await seller.ask('/api/trade/selectOperationTrade', { tradeStatus: 2, serialNumber: listing.number }),
  ).toMatchObject({
    success: false,
    message: '买家正在付款，暂时无法撤销',
  })
})

/** All actions, each with the figures that the user sees. */
const moves: ((
  trader: Trader,
  market: Market,
  chance: (from: number, to: number) => number,
  key: string,
) => unknown)[] = [
  async function buy({ account, ask }, { goods }, chance, key) {
    const { id } = goods[chance(0, goods.length - 1)]!
    const detail = await ask<MarketGoodsDetail>('/api/product/queryActivityProduct', {
      productId: Number(id),
    })
    const offers = await ask<{ list: Listing[] }>('/api/order/queryEntrustList', { product_id: id })
    const offer = offers.data.list[0]
    if (!offer) return
    // The count may go up to 2 beyond `max_day_num`, but not beyond 30: a value of 10 allows 12, a
    // value of 40 allows 30. Refused purchases are thus part of the run.
    const count = chance(1, Math.min(30, detail.data.max_day_num! + 2))
    const channel = [4, 2][chance(0, 1)]!
    // `userId` is removed because the buyer is named by `delistingUserId`. `named` looks for that
    // field before `listingUserId`, so the request counts as the buyer's although it also contains
    // the seller's id. Rounding the total to two decimals removes floating-point remainders: 0.1 *
    // 3 becomes 0.3.
    const input = {
      userId: undefined,
      delistingUserId: account.id,
      listingOrderId: offer.id,
      listingUserId: offer.user_id,
      productId: id,
      productName: detail.data.name,
      delistingNumber: count,
      unitPrice: offer.entrust_price,
      totalAmount: Number((Number(offer.entrust_price) * count).toFixed(2)),
      delistingStatus: 1,
      paymentChannel: channel,
      payTypeId: `p${channel}`,
      channelStatus: 1,
    }
    const order = await ask<string>('/api/order/delistingBuying', input, key)
    // Repeating a request with the same key must return the same order, not a second one.
    expect((await ask<string>('/api/order/delistingBuying', input, key)).data).toBe(order.data)
    // A draw of 0 leaves the order unpaid, so that `unitsIn` also meets units that are held for a
    // buyer.
    if (!order.success || !chance(0, 4)) return
    const sign = {
      userId: undefined,
      serialNumber: order.data,
      type: channel,
      paymentChannel: `p${channel}`,
      channelStatus: 1,
    }
    // Two payments for one order run at the same time, as after a double tap. The replies are
    // ignored; the checks after the move show whether anything was counted twice.
    await Promise.all([ask('/api/order/signOrder', sign), ask('/api/order/signOrder', sign)])
  },
  async function release({ account, ask }, _, chance, key) {
    const { data } = await ask<ReleasableGoods[]>('/api/order/availableForSale')
    const goods = data[chance(0, data.length - 1)]
    // An empty list has no item at any index, so the move ends here. The other moves do the same.
    if (!goods) return
    // Both edges are tried: with 5 units to sell the count runs from 0 to 6.
    const delistingNumber = chance(0, goods.cansell_number! + 1)
    const input = {
      userId: undefined,
      listingUserId: account.id,
      productId: goods.product_id,
      productName: goods.product_name,
      delistingNumber,
      unitPirce: goods.price,
    }
    await Promise.all([1, 2].map(() => ask('/api/order/listingSellInto', input, key)))
  },
  async function revoke({ ask }, _, chance) {
    const { data } = await ask<{ list: Release[] }>('/api/trade/selectRevokeTradeDetailLw')
    const found = data.list[chance(0, data.list.length - 1)]
    if (!found) return
    const input = { tradeStatus: 2, serialNumber: found.serial_number }
    // No key is sent here, so the two requests can be told to be the same only by their content.
    await Promise.all([1, 2].map(() => ask('/api/trade/selectOperationTrade', input)))
  },
  async function takeOut({ account, ask }, { accounts }, chance, key) {
    const { data } = await ask<PickupGoodsItem[]>('/api/product/queryProductByUserId')
    const goods = data[chance(0, data.length - 1)]
    const [address] = accounts.addresses.of(account.id)
    if (!goods || !address) return
    const { name, phone, province, city, county, detailed } = address
    // Pick-ups are asked for in whole boxes: a `boxNum` of 6 gives 6, 12 or 18 units, whether or
    // not the user has that many.
    const input = {
      pickNum: goods.boxNum! * chance(1, 3),
      productId: goods.productId,
      takeGoodsType: 0,
      userName: name,
      phone,
      province,
      city,
      county,
      detailAdd: detailed,
      userAddressId: address.id,
    }
    await Promise.all([1, 2].map(() => ask('/api/common/wexaaddress/takeGoodsNew', input, key)))
  },
  async function changeMind({ ask }, _, chance) {
    const { data } = await ask<{ list: PickupRecord[] }>('/api/order/queryDeliveryList')
    const found = data.list[chance(0, data.list.length - 1)]
    if (!found) return
    const { serialNumber } = found
    const detail = await ask<PickupDetail[]>('/api/wexaaddress/viewDeliveryDetail', { serialNumber })
    const { id, deliveryId, delisting_number: pickNum, product_id: productId } = detail.data[0]!
    const cancellation = {
      goodLogId: id,
      id,
      pickNum,
      productId,
      reason: '不想要了',
      reasonId: '1',
      takeGoodsType: 0,
    }
    // Three ways to act on the same pick-up. Which of them is allowed depends on its state, and a
    // refusal is as good a result as a success, as long as the units still add up.
    const wishes = [
      ['/api/wexaaddress/cancelGoods', cancellation],
      ['/api/wexaaddress/recallApply', { id }],
      ['/api/common/address/confirmReceipt', { userId: undefined, id: deliveryId, logisticsStatus: 3 }],
    ] as const
    const [path, input] = wishes[chance(0, 2)]!
    await Promise.all([ask(path, input), ask(path, input)])
  },
  async function transfer({ ask }, _, chance, key) {
    const { data } = await ask<MarketBalance[]>('/api/pvshop/queryShopList')
    const { shopId = null, isShop, walletShop } = data[chance(0, data.length - 1)]!
    // The amount can go slightly beyond the balance: 250.50 is rounded up to 251, so up to 261 may
    // be requested.
    const moneyNum = String(chance(90, Math.ceil(Number(walletShop)) + 10))
    const input = { moneyNum, securityPwd: seededPassword, type: isShop ? '3' : '2', shopId }
    await Promise.all([1, 2].map(() => ask('/api/login/insertOutGolden', input, key)))
  },
  async function takeBack({ ask }, _, chance) {
    // The encoded space at the end is sent as part of the path.
    const { data } = await ask<{ list: TransferOutRecord[] }>('/api/pvshop/queryWallDetails%20')
    const found = data.list[chance(0, data.list.length - 1)]
    if (found) await ask('/api/order/apply-cancel', { userId: undefined, oderId: found.oderId })
  },
]

/**
 * Starts from 0, so an empty selection adds nothing.
 */
const sum = (all: number[]) => all.reduce((total, each) => total + each, 0)

/** Checks that every unit is in exactly one place. */
function unitsIn({ goods, accounts, listings, purchases, gifts, pickUps, stockOf, leftOf }: Market) {
  for (const each of goods) {
    // The equation for each product is: units that came in equal units in stock, on offer, held
    // for unpaid orders and gone. Say a user buys 10 and releases 4, of which another user has
    // ordered 3 without paying. Then 6 in stock, 1 on offer and 3 waiting make 10. After the
    // payment the 3 are in the other user's stock, and the total is the same.
    const paid = purchases.filter(({ listing, paidAt }) => listing.goods === each && paidAt)
    // Units enter through gifts and through paid purchases from listings without an owner. A
    // purchase from a user's release only moves units that were counted before.
    const came =
      sum(paid.filter(({ listing }) => !listing.owner).map(({ count }) => count)) +
      sum(gifts.filter((gift) => gift.goods === each).map(({ count }) => count))
    const stocks = accounts.all.map((account) => stockOf(account, each))
    const released = listings.filter(({ owner, goods: of }) => owner && of === each)
    // These units are no longer on offer but not yet in the buyer's stock. Without them the sum
    // would be short while a payment is open.
    const waiting = purchases.filter(
      ({ listing, paidAt, closedAt }) => released.includes(listing) && !paidAt && !closedAt,
    )
    // Units leave with a paid purchase that has no buyer account or has a delivery, and with a
    // pick-up. A pick-up whose cancellation has state 2 is not counted, so its units must be back
    // in stock.
    const gone =
      sum(paid.filter(({ buyer, delivery }) => !buyer || delivery).map(({ count }) => count)) +
      sum(
        pickUps
          .filter((one) => one.goods === each && one.cancellation?.state !== 2)
          .map(({ count }) => count),
      )
    // Both parts are checked separately, since a sum can hide a negative one: -2 bought and 5
    // given would still add up to 3.
    for (const { bought, given } of stocks)
      expect(Math.min(bought, given), each.of.name).toBeGreaterThanOrEqual(0)
    const here =
      sum(stocks.map(({ bought, given }) => bought + given)) + sum(released.map((each) => leftOf(each)))
    expect(here + sum(waiting.map(({ count }) => count)) + gone, each.of.name).toBe(came)
  }
}

/** Checks that the wallet, its accounts and its entries agree. */
async function moneyOf({ account, ask }: Trader, market: Market) {
  const purses = await ask<MarketBalance[]>('/api/pvshop/queryShopList')
  const wallet = await ask<{ money: string }>('/api/trade/selectWalletInfo')
  // The page is made large enough to hold the whole history, because the sum below needs all
  // entries.
  const entries = await ask<{ list: GoodsBalanceEntry[] }>('/api/pvshop/queryWallDetailsAll', {
    pageSize: 9999,
  })
  // Amounts are compared in whole fen. Rounding is needed because 19.99 * 100 gives
  // 1998.9999999999998.
  const inPurses = purses.data.map(({ walletShop }) => Math.round(Number(walletShop) * 100))
  const inEntries = entries.data.list.map(({ totalAmount }) => Math.round(Number(totalAmount) * 100))
  expect(Math.min(...inPurses)).toBeGreaterThanOrEqual(0)
  expect(sum(inPurses)).toBe(Math.round(Number(wallet.data.money) * 100))
  // A balance that changes without a matching entry, or an entry booked twice, shows up here.
  expect(sum(inEntries)).toBe(sum(inPurses))
  return market.moneyOf(account)
}

// The draws of a run come from its seed, and the title shows that seed, so a failing run can be
// identified.
it.each([1, 2, 3])('keeps track of every unit and every fen, whatever users do (%i)', async (seed) => {
  const { world, market, enter } = openMarket()
  const traders = [await enter('promoter'), await enter('franchise'), await enter('shopper')]
  for (const { account } of traders) prepare(account, market)
  const chance = numbersFrom(seed)
  for (let move = 0; move < 200; move++) {
    const trader = traders[chance(0, traders.length - 1)]!
    // The key is unique to the round, such as '2.17' for seed 2 and move 17. Only the repeated
    // requests within one move share it.
    await moves[chance(0, moves.length - 1)]!(trader, market, chance, `${seed}.${move}`)
    // Switches play the part of outside buyers and the market's staff between the users' moves,
    // each when its draw gives 0.
    if (!chance(0, 9)) flipSwitch(world, '有人买走推广市场里发布的商品', '3')
    if (!chance(0, 19)) flipSwitch(world, chance(0, 1) ? '同意取消提取货款' : '驳回取消提取货款')
    if (!chance(0, 9))
      flipSwitch(world, ['同意取消提货', '驳回取消提货', '发出推广市场的提货'][chance(0, 2)]!)
    // Checked in every round, so a failure points to the move or switch that has just run.
    unitsIn(market)
  }
  for (const trader of traders) await moneyOf(trader, market)
})

/**
 * Sets directly what users would otherwise provide through face check, SMS code and card binding,
 * so that moves are not refused for lack of them. A card that the account already has is kept.
 */
function prepare(account: Account, { enterprises, accounts }: Market) {
  account.verified = true
  account.password = seededPassword
  account.card ??= { bankName: '工商银行', branch: '湖滨支行', number: '6222020201122334455', phone: '' }
  for (const { id } of enterprises) account.agreements.set(id, '')
  const place = { province: '浙江省', city: '杭州', county: '', detailed: '文三路1号' }
  // `takeOut` uses the first address of the account and would do nothing without one.
  accounts.addresses.add(account.id, { name: '吴悠', phone: account.user.phone, ...place, is_default: true })
}
