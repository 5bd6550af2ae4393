/*
 * Fills a new world with a meal history so that the pages have records to show. Data flows in a
 * fixed order: paid orders come first, then the coupon offers that draw on them, then transfers,
 * withdrawals and unpaid orders. The later steps look up or spend what the earlier ones put into
 * the shared `meals` and `book`. Dates are counted back from a single `now`, so the history keeps
 * its spacing whenever the server starts.
 */
import type { MealBuyState } from '../../src/common/api/mealOrders'
import { day, hour, minute } from '../dates'
import { payPassword } from '../records/payPasswords'
import type { User } from '../records/users'
import type { World } from '../records/world'
import { accountOf, type MealChannel, type Meals } from './records'
import { restaurants, type Restaurant } from './restaurants'

/**
 * The keys must match the action words in `past` and in the calls of `order`, which looks them up
 * without a check.
 */
const kinds: Record<string, MealBuyState> = {
  买单: 'TO_BUY_ORDER',
  储值: 'RECHARGE_ORDER',
  购券: 'BUY_COUPON_ORDER',
}

/** The shopper's history: days ago, restaurant, action, yuan, channel. Money is added before it is spent. */
const past = `
96 湖边小馆·杭帮菜 购券 1000 1
88 湖边小馆·杭帮菜 买单 236.50 1
74 山城老灶火锅 储值 2000 2
61 山城老灶火锅 买单 318 6
52 汐屿日料 购券 500 1
45 半山咖啡 储值 1000 1
38 湖边小馆·杭帮菜 买单 150 8
33 蜀香楼 买单 128 2
27 炭火青年烧烤 购券 300 2
20 半山咖啡 买单 46 6
15 粤点轩 买单 268.80 1
9 山城老灶火锅 买单 406 1
4 汐屿日料 买单 168 8
2 早安小笼 购券 100 1
1 京门烤鸭 买单 328 1
`

/**
 * Nothing is seeded unless all three users exist, so a world with other users simply stays without
 * meals.
 */
export function seedMeals(meals: Meals, { users, book }: World) {
  const now = Date.now()
  const [shopper, promoter, franchise] = ['1001', '1004', '1003'].map((id) => users.byId(id))
  if (!shopper || !promoter || !franchise) return
  const named = (name: string) => restaurants.find((each) => each.name === name)!

  // Places an order `ago` milliseconds back and pays it when a channel is given. Without a channel
  // it stays unpaid.
  const order = (
    user: User,
    ago: number,
    place: Restaurant,
    kind: string,
    yuan: number,
    channel?: MealChannel,
  ) => {
    // The fixed 37 minutes come on top of `ago`: an entry of 96 days is ordered 96 days and 37
    // minutes back and paid a minute later. A negative `ago` therefore gives an order from the
    // last few minutes.
    const at = now - ago - 37 * minute
    // Amounts are whole fen, so 236.50 becomes 23650. Rounding removes what floating-point
    // multiplication may leave.
    const amount = Math.round(yuan * 100)
    const made = meals.order({ kind: kinds[kind]!, user, restaurant: place, amount }, at)
    // A truthy result of `pay` is the reason for a refusal. It stops the seeding, so a broken
    // history is noticed at once.
    const refused = channel && meals.pay(made, channel, at + minute)
    if (refused) throw new Error(`${place.name} ${kind}: ${refused}`)
    return made
  }
  for (const line of past.trim().split('\n')) {
    // Fields are split at single spaces, so a restaurant's name in `past` must not contain one.
    const [days, place = '', kind = '', yuan, channel] = line.split(' ')
    order(shopper, Number(days) * day, named(place), kind, Number(yuan), Number(channel) as MealChannel)
  }

  // Coupons given to a friend, sold, on offer, and taken back.
  const bought = (name: string) =>
    meals.orders.find(
      ({ user, restaurant, kind }) =>
        user === shopper && restaurant.name === name && kind === 'BUY_COUPON_ORDER',
    )!
  // Offers part of a batch that the shopper bought, which is why the history must be in place
  // first. A count of 8 is passed on as 800. A text result is a refusal and is thrown.
  const offer = (name: string, count: number, ago: number, receiver?: User) => {
    const made = meals.offer(
      { user: shopper, batch: bought(name), count: count * 100, receiver },
      now - ago * day,
    )
    if (typeof made === 'string') throw new Error(made)
    return made
  }
  offer('湖边小馆·杭帮菜', 8, 70, promoter)
  // Settling takes the offer that was just made and a later date: offered 66 days ago, sold 63
  // days ago.
  meals.settle(offer('湖边小馆·杭帮菜', 30, 66), 'SUCCESS', now - 63 * day)
  offer('汐屿日料', 5, 30, franchise)
  meals.settle(offer('汐屿日料', 10, 28), 'FAIL', now - 25 * day)
  meals.settle(offer('炭火青年烧烤', 15, 14), 'SUCCESS', now - 13 * day)
  offer('湖边小馆·杭帮菜', 10, 3)

  // A friend has shared coupons with the shopper.
  const gift = order(promoter, 12 * day, named('知味宴'), '购券', 600, 1)
  // This batch belongs to the promoter, so the helper above cannot offer it. The count is already
  // multiplied here: 1200 stands for 12.
  meals.offer({ user: promoter, batch: gift, count: 1200, receiver: shopper }, now - 10 * day)
  const transfer = (
    place: string,
    yuan: number,
    ago: number,
    status: string,
    reason = '',
    person = '林小满',
  ) => {
    const restaurant = named(place)
    const at = now - ago * day
    const amount = yuan * 100
    // New transfers go to the front, so the calls below run from the oldest to the newest to leave
    // the newest first.
    meals.transfers.unshift({
      id: meals.next('MT', at),
      user: shopper,
      restaurant,
      person,
      amount,
      pictures: [],
      createdAt: at,
      status,
      reason,
    })
    // Money reaches the wallet only with this status, dated a day after the transfer: 800 yuan
    // sent 40 days ago are booked as 80000 fen 39 days ago.
    if (status === 'FINANCE_PASS')
      book.write({
        owner: accountOf(shopper, restaurant),
        wallet: 'mealIncome',
        kind: 'transfer',
        amount,
        at: at + day,
      })
  }
  transfer('粤点轩', 800, 40, 'FINANCE_PASS')
  transfer('蜀香楼', 500, 22, 'MIDDLE_REFUSE', '凭证照片看不清金额，请重新提交')
  transfer('粤点轩', 1200, 5, 'MIDDLE_PASS')
  transfer('湖边小馆·杭帮菜', 300, 1, 'MIDDLE_REVIEW')
  for (const [ago, yuan, state] of [
    [50, 120, 1],
    [18, 100, 102],
    [0.2, 100, -1],
  ] as const) {
    const at = now - ago * day
    const owner = accountOf(shopper, named(state === -1 ? '粤点轩' : '湖边小馆·杭帮菜'))
    // A refused withdrawal comes back as text and stops the seeding. The one from 粤点轩 comes after
    // the transfer of 800 yuan that was credited to the same wallet.
    const withdrawal = book.withdraw({ owner, wallet: 'mealIncome', amount: yuan * 100, at })
    if (typeof withdrawal === 'string') throw new Error(withdrawal)
    // The end time is set for positive states alone. The request with state -1 is 4.8 hours old,
    // so an end 20 hours after it would lie in the future.
    Object.assign(withdrawal, {
      state,
      ...(state > 0 && { endedAt: at + 20 * hour }),
      reason: state === 102 ? '收款账户信息有误，请核对后重新申请' : '',
    })
  }

  // Unpaid orders: three recent ones, and one that expired yesterday.
  order(shopper, -35 * minute, named('橡木牛排馆'), '购券', 200)
  // The negative offsets nearly cancel the fixed 37 minutes: -33 gives an order made 4 minutes
  // ago, -34 one made 3 minutes ago.
  order(shopper, -33 * minute, named('粤点轩'), '买单', 186)
  order(shopper, -34 * minute, named('玛蒂披萨'), '储值', 1000)
  order(shopper, day, named('渔港码头海鲜'), '买单', 512)

  meals
    .favouritesOf(shopper)
    .push(...['粤点轩', '半山咖啡', '山城老灶火锅', '湖边小馆·杭帮菜'].map((name) => named(name).id))
  meals.passwords.set(shopper, payPassword)
  meals.cards.set(shopper, {
    realName: '林小满',
    idCardNo: '330106199605120021',
    branch: '中国工商银行杭州西湖支行',
    bank: '中国工商银行',
    bankCardNo: '6222021202040008123',
    reservePhone: shopper.phone,
  })
}
