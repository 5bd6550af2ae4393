import { pay, ship } from '../records/orders'
import { sendParcel } from '../records/parcels'
import type { World } from '../records/world'
import { addNote, addSwitches } from './page'

/** Buyers, the store and the maker of quick sales. */

const scanned = ({ goods }: World) => {
  const [first, second] = ['烟台红富士苹果', '赣南脐橙'].map((name) => goods.named(name))
  const pData = [first, second].map((each, index) => ({ p: each?.skus[0]?.id, n: 2 - index }))
  return `https://mall.example/scan?data=${JSON.stringify({ shopId: first?.shopId, pData })}`
}

addSwitches('快消', [
  {
    label: '客户通过销售员下单并付款',
    ask: '件数，不填为1',
    run({ quickSales, users, addresses }, value) {
      const [buyer, salesman] = ['唐果', '陈启明'].map((name) =>
        users.all.find(({ nickname }) => nickname === name),
      )
      const sku = quickSales.goodsNamed('贺兰山东麓干红')?.skus[0]
      const home = buyer && addresses.of(buyer.userId)[0]
      if (!buyer || !salesman || !sku || !home) return '没有可以下单的客户'
      const { name: consigneeName, phone: consigneePhone, province, city, county, detailed } = home
      const address = { consigneeName, consigneePhone, province, city, county, detailed }
      const order = quickSales.sell(buyer, salesman, sku.id, Number(value) || 1, address)
      if (typeof order === 'string') return order
      pay(order)
      return `${buyer.nickname}已下单并付款：${order.number}`
    },
  },
  {
    label: '专卖店支付进货订单',
    run: ({ quickSales }) => `${quickSales.purchases.filter(({ order }) => pay(order)).length}个订单已付款`,
  },
  {
    label: '厂家发出进货订单',
    run: ({ quickSales }) =>
      `${quickSales.purchases.filter(({ made }) => ship(made, [sendParcel(Date.now())])).length}个订单已发货`,
  },
])

addNote((world) => ({ title: '店铺的扫码下单二维码', rows: [['首页扫一扫', scanned(world)]] }))
