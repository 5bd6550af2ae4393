import { day, hour, minute, timeText } from '../dates'
import { picture } from '../pictures'
import { cardsOf } from '../records/banks'
import { decide, type WithdrawalState } from '../records/book'
import { numbersFrom } from '../records/catalogue/chance'
import type { World } from '../records/world'
import type { Account } from './accounts'
import type { MarketGoods } from './enterprises'
import { purseOf, sell, type Market, type PickUp, type Purchase } from './records'
import { secretNumber } from './secretNumber'

/** The password of seeded users who have set one. */
export const seededPassword = '123456'

export function seedMarket(market: Market, world: World) {
  const now = Date.now()
  seedOffers(market)
  const [promoter, franchise, merchant] = ['promoter', 'franchise', 'merchant'].map((name) => {
    const account = market.accounts.of(world.users.all.find((user) => user.name === name)!)
    account.verified = true
    return account
  }) as [Account, Account, Account]

  seedTrader(market, world, promoter, now)
  promoter.hasPartner = true
  world.book.write({
    owner: promoter.id,
    wallet: 'cloud',
    kind: 'deposit',
    amount: 320_00,
    at: now - 9 * day,
  })
  openFully(franchise)
  franchise.agreements.set('7505', '')
  const [before, after] = cardsOfAccount(franchise)
  franchise.cardChange = { id: '301', at: now - hour, status: 1, before: before!, after: after! }
  buy(market, franchise, market.goods[1]!, 20, 2, now - 3 * day)
  merchant.agreements.set('7501', '')
}

/** Units offered by seeded traders: some of nearly all goods. */
function seedOffers({ goods, offer }: Market) {
  goods.forEach((each, place) => {
    const chance = numbersFrom(Number(each.id))
    if (each.ended || place % 11 === 8) return
    for (let left = 1 + (place % 3); left > 0; left--)
      offer({ goods: each, price: each.price, count: chance(3, 40) * 10 })
  })
}

const cardsOfAccount = ({ user }: Account) =>
  cardsOf(user).map(({ bank, number, phone }) => ({
    bankName: bank.name,
    branch: `${bank.name}杭州湖滨支行`,
    number,
    phone,
  }))

function openFully(account: Account) {
  account.password = seededPassword
  account.card = cardsOfAccount(account)[0]
}

/** An earlier purchase from a listing that is not for sale to others. */
function buy(
  market: Market,
  buyer: Account,
  goods: MarketGoods,
  count: number,
  channel: number,
  at: number,
  delivery?: Purchase['delivery'],
) {
  const listing = market.offer({ goods, price: goods.price, count, at })
  const purchase = market.ask({ buyer, listing, count, channel, at, delivery })
  const refusal = channel === 4 ? market.payFromMoney(purchase, at) : market.pay(purchase, at)
  if (refusal) throw new Error(`${goods.of.name}: ${refusal}`)
  return purchase
}

/** A trader with months of history, covering every state of the market. */
function seedTrader(market: Market, { book }: World, owner: Account, now: number) {
  openFully(owner)
  const [before, after] = cardsOfAccount(owner)
  owner.cardChange = {
    id: '300',
    at: now - 20 * day,
    status: 3,
    reason: '手持身份证照片不清晰，请重新上传',
    before: before!,
    after: after!,
  }
  const [rice, tea, apples, beef, nuts] = ['7505', '7507', '7501', '7504', '7527'].map((id) => {
    owner.agreements.set(id, '')
    return market.enterprises.find((each) => each.id === id)!.goods
  }) as [MarketGoods[], MarketGoods[], MarketGoods[], MarketGoods[], MarketGoods[]]
  const { addresses } = market.accounts
  const home = { name: '陈启明', phone: owner.user.phone, province: '浙江省', city: '杭州市', county: '' }
  addresses.add(owner.id, { ...home, detailed: '文三路478号华星时代广场A座1202', is_default: true })
  addresses.add(owner.id, { ...home, detailed: '湖滨路66号Tavix加盟店', is_default: false })

  const remit = (ago: number, amount: number, supplierId: string, state: string, reason?: string) => {
    const at = now - ago * day
    const remittance = market.remittances.submit({
      shopId: owner.id,
      supplierId,
      at,
      paidAt: timeText(at - hour),
      payer: home.name,
      amount,
      vouchers: [picture.story('转账凭证', `¥${amount / 100}`, '1f3e6', 3)],
    })
    if (typeof remittance === 'string') throw new Error(remittance)
    if (state !== 'open') market.remittances.decide(remittance, state as 'accepted', reason, at + hour)
  }
  remit(80, 3_000_000, '7505', 'accepted')
  remit(41, 1_250_000, '7507', 'refused', '凭证图片模糊，看不清流水号，请重新上传')
  remit(40, 1_250_000, '7507', 'accepted')
  remit(12, 500_000, '7501', 'void', '与前一笔汇款重复，本次提交作废')
  remit(0.3, 880_000, '7504', 'open')

  const bought = [
    buy(market, owner, rice[0]!, 180, 4, now - 78 * day),
    buy(market, owner, apples[0]!, 60, 2, now - 62 * day),
    buy(market, owner, tea[0]!, 48, 4, now - 38 * day),
    buy(market, owner, beef[0]!, 30, 40, now - 21 * day),
    buy(market, owner, nuts[0]!, 80, 1, now - 9 * day),
    buy(market, owner, rice[1]!, 40, 34, now - 2 * day),
  ]
  // Purchases from before the store existed, which were all shipped.
  const states = [6, 5, 4, 3, 2, 1] as const
  states.forEach((state, place) => {
    const waybill = state === 1 ? '' : `SF10${state}8823${place}071`
    const goods = [rice, apples, beef, tea, nuts, rice][place]![2]!
    buy(market, owner, goods, 6 + place * 2, [2, 1, 36, 2, 54, 1][place]!, now - (100 - place * 17) * day, {
      state,
      waybill,
    })
  })
  market.gifts.push(
    { id: secretNumber(), owner, goods: rice[0]!, count: 20, at: now - 70 * day, for: [bought[0]!] },
    { id: secretNumber(), owner, goods: beef[1]!, count: 5, at: now - 6 * day, for: [bought[3]!] },
    {
      id: secretNumber(),
      owner,
      goods: tea[0]!,
      count: 6,
      at: now - 30 * day,
      for: [bought[2]!, bought[0]!],
    },
  )

  const release = (goods: MarketGoods, count: number, at: number, sold: [count: number, at: number][]) => {
    const listing = market.offer({ owner, goods, price: goods.price, count, at })
    for (const [units, soldAt] of sold) sell(market, listing, units, soldAt)
    return listing
  }
  release(rice[0]!, 100, now - 60 * day, [
    [60, now - 59 * day],
    [40, now - 52 * day],
  ])
  release(apples[0]!, 60, now - 50 * day, [
    [25, now - 49 * day],
    [35, now - 47 * day],
  ])
  release(tea[0]!, 20, now - 15 * day, [[8, now - 14 * day]]).endedAt = now - 13 * day
  release(beef[0]!, 12, now - 8 * minute, [])
  release(nuts[0]!, 40, now - 3 * minute, [])

  const takeOut = (goods: MarketGoods, count: number, ago: number, more: Partial<PickUp>) => {
    const at = now - ago * day
    const [address] = addresses.of(owner.id)
    Object.assign(market.takeOut({ owner, goods, count, address: address!, at }), more)
  }
  const sent = (ago: number) => ({ sentAt: now - ago * day, waybill: `YT77012${Math.round(ago * 100)}` })
  takeOut(rice[0]!, 20, 45, { state: 3, ...sent(44), receivedAt: now - 41 * day })
  takeOut(tea[0]!, 12, 5, { state: 2, ...sent(4) })
  takeOut(nuts[0]!, 20, 0.5, {})
  const cancelled = (
    goods: MarketGoods,
    ago: number,
    state: 1 | 2 | 3 | 4,
    reason: string,
    refusal?: string,
  ) => {
    const at = now - (ago - 0.1) * day
    const decidedAt = state === 2 || state === 3 ? at + hour : undefined
    const cancellation = { number: `QX${secretNumber()}`, at, reason, state, decidedAt, refusal }
    takeOut(goods, goods.boxNum, ago, { cancellation })
  }
  cancelled(rice[1]!, 1, 1, '数量选错了')
  cancelled(tea[0]!, 18, 2, '想改为发布销售')
  cancelled(rice[0]!, 1.5, 3, '不想要了', '商品已打包，无法取消')
  cancelled(rice[0]!, 2, 4, '收货地址填错了')

  const withdraw = (
    amount: number,
    ago: number,
    state: WithdrawalState,
    takingBack?: 'granted' | 'refused',
  ) => {
    const at = now - ago * day
    const withdrawal = book.withdraw({ owner: purseOf(owner), wallet: 'market', amount, at })
    if (typeof withdrawal === 'string') throw new Error(withdrawal)
    Object.assign(withdrawal, { takingBack })
    if (state !== -1) decide(withdrawal, state, '', at + hour)
  }
  withdraw(120_000, 46, 1)
  withdraw(50_000, 30, 102)
  withdraw(60_000, 22, 102, 'granted')
  withdraw(80_000, 16, 1, 'refused')
  withdraw(30_000, 0.2, 0)
  withdraw(20_000, 0.1, -1)
}
