import { isRunning } from '../records/catalogue/flashSales'
import type { Goods } from '../records/catalogue/goods'
import type { World } from '../records/world'
import { addSwitches } from './page'

/** Changes that shops make to their goods while a shopper is looking at them. */
const change = (label: string, done: string, apply: (goods: Goods) => void) => ({
  label,
  ask: '商品名称',
  run(world: World, name: string) {
    const goods = name && world.goods.named(name)
    if (!goods) return `没有找到商品“${name}”`
    apply(goods)
    return `${goods.name}：${done}`
  },
})

addSwitches('商品与活动', [
  change('商品卖完', '库存为0', (goods) => goods.skus.forEach((sku) => (sku.stock = 0))),
  change('商品补货', '每个规格有100件', (goods) => goods.skus.forEach((sku) => (sku.stock = 100))),
  change('商品下架', '已下架', (goods) => (goods.state = 'off')),
  change('商品上架', '已上架', (goods) => (goods.state = 'selling')),
  { label: '海报用小程序码', run: (world) => void (world.shareChoice = 2) },
  { label: '海报用网页二维码', run: (world) => void (world.shareChoice = 1) },
  { label: '邀请用拉新链接', run: (world) => void (world.shareChoice = 3) },
  {
    label: '首页展示全部装修版式',
    run: ({ homeContent }) => void (homeContent.areas = homeContent.allAreas),
  },
  {
    label: '秒杀一分钟后结束',
    run(world) {
      const frames = world.flashSales.all[0]?.frames ?? []
      const running = frames.findIndex(isRunning)
      const [now, next] = [frames[running], frames[running + 1]]
      if (now) now.endsAt = Date.now() + 60_000
      if (now && next) next.startsAt = now.endsAt
    },
  },
])
