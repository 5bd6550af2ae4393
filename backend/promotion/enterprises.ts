import type { Goods } from '../records/catalogue/goods'
import type { Shop } from '../records/catalogue/shops'
import type { World } from '../records/world'
import { videoFile, type VideoName } from '../videos'

/** An enterprise in the promotion market. It also has a shop in the mall. */
export interface Enterprise {
  id: string
  shop: Shop
  category: string
  /** 1 popular, 2 well known, 3 new. */
  mark?: number
  labels: string[]
  slogan: string
  video?: string
  /** Sold out for today. */
  soldOut: boolean
  goods: MarketGoods[]
}

/** Goods that are traded in units and delivered in boxes. Prices are in fen. */
export interface MarketGoods {
  id: string
  enterprise: Enterprise
  /** The same goods in the mall. */
  of: Goods
  price: number
  unit: string
  /** Units per box. */
  boxNum: number
  /** Daily purchase limit per user, in units. */
  dayLimit: number
  views: number
  /** Removed from sale. */
  ended?: boolean
}

/** By category: shop, mark, video, labels and slogan of each enterprise. */
const table = `
粮油米面 袋 10
505 1 field 绿色食品,产地直发,核心产区 五常核心产区，一年只种一季好米
525 2 garden 龙头企业,蟹田稻作 稻田养蟹，米香更甜
526 3 - 非遗工艺 外婆的手艺，慢慢晒出的味道
时令果蔬 盒 6
501 2 orchard 栖霞苹果,坏果包赔,果园直供 树上熟透才摘，摘下当天发货
503 1 field 高山种植,每日检测 天亮前采摘，带着露水出发
517 3 - 一件代发 西北好风光，养出好滋味
肉蛋水产 份 6
504 1 harbour 海捕直供,全程冷链 清晨靠岸，当天入仓
522 - pasture 草原散养 在草原上慢慢长大
名茶好饮 盒 12
507 2 tea 头采春茶,手工炒制,茶园认证 西湖边的一杯春天
529 1 tea 合作社,岩骨花香 三十六户茶农的山场
休闲零食 罐 20
506 - kitchen 手工现做,低糖配方 每一罐都是今天做的
527 3 forest 原产地坚果 松鼠挑过的坚果
`

const perEnterprise = 5

export function createEnterprises({ shops, goods }: World) {
  const all: Enterprise[] = []
  let [category, unit, boxNum] = ['', '', 0]
  for (const line of table.trim().split('\n')) {
    const [first = '', ...rest] = line.split(' ')
    const shop = shops.byId(first)
    if (!shop) {
      ;[category, unit, boxNum] = [first, rest[0] ?? '', Number(rest[1])]
      continue
    }
    const [mark, video = '-', labels = '', slogan = ''] = rest
    const enterprise: Enterprise = {
      id: `7${shop.id}`,
      shop,
      category,
      mark: Number(mark) || undefined,
      labels: labels.split(','),
      slogan,
      video: video === '-' ? undefined : videoFile(video as VideoName),
      soldOut: false,
      goods: [],
    }
    enterprise.goods = goods.all
      .filter(({ shopId, state }) => shopId === shop.id && state === 'selling')
      .slice(0, perEnterprise)
      .map((of, place): MarketGoods => ({
        id: `7${of.id}`,
        enterprise,
        of,
        price: Math.round((of.skus[0]!.price * 0.7) / 100) * 100,
        unit,
        boxNum,
        dayLimit: [200, 120, 60, 100, 40][place]!,
        views: (Number(of.id) * 7919) % (place ? 30_000 : 120_000),
        ended: place === 4,
      }))
    all.push(enterprise)
  }
  return all
}

export const nameOf = (goods: MarketGoods) => goods.of.name
export const pictureOf = (goods: MarketGoods) => goods.of.pictures[0]!
