import { expect, it } from 'vitest'
import { bindApi } from '../../src/common/api/endpoint'
import { salesApi } from '../../src/common/api/sales'
import { walletApi } from '../../src/common/api/wallet'
import { openApp } from '../../tests/openApp'
import { timeText } from '../dates'
import { counterSale } from '../records/counter'
import { pay, refund } from '../records/order'

it('shows the same voucher income in statistics and on the account, to the fen', async () => {
  const { services, backend } = await openApp('/pages/home', { as: 'franchise' })
  const { orders, shops, users } = backend
  const api = bindApi({ ...salesApi, ...walletApi }, services)
  const today = timeText(Date.now()).slice(0, 10).replaceAll('-', '.')
  const fen = (yuan: unknown) => Math.round(Number(yuan) * 100)

  async function earned(statisticalType: 1 | 3, day: string) {
    const span = { statisticalBeginTime: day, statisticalEndTime: day }
    const reply = await api.appIncomeList({ shopId: '502', statisticalType, ...span })
    const list = reply.success && reply.data && 'list' in reply.data ? reply.data.list : []
    return fen(list[0]?.totalRevenueFranchiseStores ?? 0)
  }
  async function all() {
    const wallet = await api.queryPointWallet()
    const { availableBalance, vorBalance, extractBalance } = (wallet.success && wallet.data) || {}
    const account = fen(availableBalance) + fen(vorBalance) + fen(extractBalance)
    return [await earned(1, today), await earned(3, today.slice(0, 4)), account]
  }

  const before = await all()
  const buyer = users.byId('1001')!
  for (const price of [1_005, 1_005, 1_005, 20]) {
    const sale = counterSale(shops.byId('502')!, price, { channel: 10, note: '' })
    const order = orders.place({ ...sale, buyer, vouchers: { lunvar: price, promotion: 0 } })
    if (typeof order === 'string') throw new Error(order)
    pay(order)
    if (price === 20) refund(order, order.shops[0]!)
  }
  // 9.045 yuan each
  const more = (await all()).map((amount, index) => amount - before[index]!)
  expect(more).toEqual([2_715, 2_715, 2_715])
})

it.each([
  ['merchant', '501'],
  ['franchise', '502'],
])('filters withdrawals of %s by the day of payment', async (as, shopId) => {
  const { services, backend } = await openApp('/pages/home', { as })
  const api = bindApi(walletApi, services)
  const paid = backend.book.withdrawals.find((each) => each.owner === shopId && each.state === 1)!
  const left = timeText(paid.endedAt!)
  const [from, to] = [`${left.slice(0, 10)} 00:00:00`, `${left.slice(0, 10)} 23:59:59`]
  const page = { pageNo: 1, pageSize: 10 }
  const reply = await (as === 'merchant'
    ? api.listWithdrawals({
        ...page,
        type: 'ORDINARY',
        status: 1,
        toTheAccountStateDate: from.replace(' ', 'T'),
        toTheAccountEndDate: to.replace(' ', 'T'),
      })
    : api.pagePointWalletLog({ ...page, type: 2, startDate: from, endDate: to }))
  const data = reply.success ? reply.data : []
  expect('records' in data ? data.records : data).toMatchObject([{ id: paid.id, createTime: left }])
})

it('withdraws money once when the request is repeated before the first response', async () => {
  const { backend: world, services } = await openApp('/pages/home', { as: 'merchant' })
  const api = bindApi(walletApi, services)
  const before = world.book.withdrawals.length
  const ask = async (money: number) => (await api.transferOut({ money }, 'one')).success
  // A refused request is evaluated again; an approved one only once.
  expect(await Promise.all([0, 100, 100, 100].map(ask))).toEqual([false, true, true, true])
  expect(world.book.withdrawals.length - before).toBe(1)
})
