import type { World } from '../records/world'
import { addNote, addSwitches, switches } from '../switches/page'
import type { Account } from './accounts'
import { marketOf } from './marketOf'
import { sell, type Market } from './records'
import { seededPassword } from './seeds'
import { decideTakingBack } from './wallet'

/** Events outside the app: the market's hours, its staff, and its buyers. */

const inMarket =
  (run: (market: Market, value: string, world: World) => string | void) => (world: World, value: string) =>
    run(marketOf(world), value, world)

const remittance = (label: string, decided: 'accepted' | 'refused' | 'void', usual?: string) => ({
  label,
  ask: usual && '原因',
  run: inMarket(({ remittances }, reason) => {
    const moved = remittances.all.filter((each) => remittances.decide(each, decided, reason || usual))
    return `${label}：${moved.length}笔`
  }),
})

const takingBack = (label: string, granted: boolean) => ({
  label,
  run: inMarket(
    ({ accounts, enterprises }, _, { book }) =>
      `${label}：${decideTakingBack(accounts.all, enterprises, book.withdrawals, granted)}笔`,
  ),
})

const toggleAccount = (label: string, change: (account: Account, market: Market) => void) => ({
  label,
  ask: '手机号，不填为林小满',
  run: inMarket((market, phone, { users }) => {
    const user = users.byPhone(phone || '13800000001')
    if (!user) return '没有这个用户'
    change(market.accounts.of(user), market)
    return `${user.nickname}：${label}`
  }),
})

addSwitches('推广市场', [
  {
    label: '推广市场交易时段',
    ask: '如 09:30-11:30,13:00-15:00；不填为全天',
    run: inMarket((market, text) => {
      const times = [...text.matchAll(/(\d\d:\d\d)-(\d\d:\d\d)/g)]
      market.closed = false
      market.hours = times.length
        ? times.map(([, from, to]) => [`${from}:00`, `${to}:00`])
        : [['00:00:00', '23:59:59']]
    }),
  },
  { label: '推广市场休市', run: inMarket((market) => void (market.closed = true)) },
  {
    label: '有人买走推广市场里发布的商品',
    ask: '每笔发布买走几件，不填为全部',
    run: inMarket((market, count) => {
      const released = market.listings.filter((each) => each.owner && market.leftOf(each) > 0)
      const sold = released.reduce((sum, each) => sum + sell(market, each, Number(count) || Infinity), 0)
      return `售出${sold}件`
    }),
  },
  {
    label: '推广市场的订单过一会儿才生成',
    run: inMarket((market) => {
      market.slowness = market.slowness ? 0 : 5_000
      return market.slowness ? '订单5秒后生成' : '订单立即生成'
    }),
  },
  {
    label: '青禾粮油今日售罄',
    run: inMarket(({ enterprises: [enterprise] }) => {
      enterprise!.soldOut = !enterprise!.soldOut
      return enterprise!.soldOut ? '已售罄' : '恢复销售'
    }),
  },
  remittance('推广市场汇款到账', 'accepted'),
  remittance('驳回推广市场汇款', 'refused', '凭证图片模糊，看不清流水号，请重新上传'),
  takingBack('同意取消提取货款', true),
  takingBack('驳回取消提取货款', false),
  toggleAccount('通过推广市场个人认证', (account) => void (account.verified = true)),
  toggleAccount('签署推广市场所有企业的协议', (account, { enterprises }) => {
    for (const { id } of enterprises) account.agreements.set(id, '')
  }),
])

addNote(() => ({ title: '推广市场', rows: [['陈启明、苏晚晴的管理密码', seededPassword]] }))

/** Returns the caller's IP address. */
switches.get('/ip', (c) => c.text('203.0.113.7\n'))
