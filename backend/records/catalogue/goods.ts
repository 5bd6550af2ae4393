import type { GoodsSpecification, ShelfState } from '../../../src/common/api/merchantGoods'
import { productTypes } from './categories'
import { goodsInReview, goodsTable } from './goodsTable'
import { goodsOfRanges } from './ranges'
import { readGoods } from './readGoods'
import { zoneTable } from './zoneTable'
import type { Stocked } from './stock'

/** A specification of goods: what is ordered. All prices are in fen. */
export interface Sku extends Stocked {
  id: string
  name: string
  price: number
  /** What a franchise store pays for it. */
  cost: number
  /** What it costs elsewhere. */
  marketPrice: number
  picture: string
  /** Its sale is stopped, while the others of its goods go on. */
  stopped?: boolean
}

export interface Goods {
  id: string
  shopId: string
  typeId: string
  name: string
  /** One line on why to buy it. */
  point: string
  /** The main picture first. */
  pictures: string[]
  /** Plays in a small window of the goods' page, and among the videos of its shop. */
  video?: string
  /** Plays among its pictures. */
  galleryVideo?: string
  /** The description, as HTML. */
  detail: string
  /** 0 ordinary, 1 for pick-up vouchers, 3 sold directly by its maker. */
  productType: 0 | 1 | 3
  /** 1 and 4 are shared goods; 4 with the product type 1 are voucher goods. */
  salesModeId?: 1 | 4
  /** What a salesperson earns of their price, in percent. */
  commission: number
  /** Sold directly, by the mall's own store: it sends them all, and none below the minimum. */
  ofMall?: boolean
  /** Belongs to the programme for franchise stores. */
  franchise: boolean
  /** Only franchise stores can buy it. */
  forStores?: boolean
  /** Where a franchise store has bought what it sells here. */
  suppliedBy?: { shopId: string; goodsId: string }
  /** What a shop has sent in waits for the mall's review before it is on the shelf. */
  state: 'selling' | 'coming' | 'off' | 'stopped' | 'expired' | 'review' | 'refused'
  /** Why the mall has refused it. */
  refusal?: string
  /** Once it is on the shelf, it is shown and not sold yet. */
  startsLater?: boolean
  /** What its SKUs combine; of one kind where it is missing. */
  specifications?: GoodsSpecification[]
  /** 1 pick-up at the shop, 2 parcel, 3 courier in the same city. */
  delivery: string
  /** The fewest pieces of an order. */
  minimum: number
  refundable: boolean
  /** Can be paid with points. */
  supportsPoints: boolean
  listedAt: number
  skus: Sku[]
}

const table = readGoods(goodsTable, productTypes, 10_001)

const seeds = [
  ...table,
  ...readGoods(goodsOfRanges(), productTypes, 20_001).map(turned),
  ...readGoods(zoneTable, productTypes, 27_001),
  ...readGoods(goodsInReview, productTypes, 29_001),
  ...table.filter(({ productType }) => productType === 1).map(supplied),
]

/** Goods of one range begin with different pictures. */
function turned(goods: Goods, place: number): Goods {
  const first = place % goods.pictures.length
  return { ...goods, pictures: [...goods.pictures.slice(first), ...goods.pictures.slice(0, first)] }
}

/** What the franchise store sells for vouchers, it has bought of two suppliers, who offer it to all stores. */
function supplied(goods: Goods, place: number): Goods {
  const id = String(28_001 + place)
  const shopId = place % 3 ? '516' : '525'
  goods.suppliedBy = { shopId, goodsId: id }
  const skus = goods.skus.map((sku, index) => ({
    ...sku,
    id: `${id}${String(index + 1).padStart(2, '0')}`,
    stock: place === 8 ? 0 : 1_200 - place * 70,
  }))
  const name = goods.name.replace('提货券专享', '门店直供')
  return { ...goods, id, shopId, name, skus, suppliedBy: undefined, forStores: true, minimum: 5 }
}

export function createGoods() {
  const all = seeds.map((goods): Goods => ({ ...goods, skus: goods.skus.map((sku) => ({ ...sku })) }))
  let lastId = 30_000
  let lastSkuId = 3_000_000
  return {
    all,
    /** A shop brings new goods; the newest stand first, except that what is sold on stands behind where it is from. */
    add(told: Omit<Goods, 'id'>) {
      const goods: Goods = { ...told, id: String(++lastId) }
      if (goods.suppliedBy) all.push(goods)
      else all.unshift(goods)
      return goods
    },
    /** Never that of a SKU which has gone: it may still lie in carts. */
    nextSkuId: () => String(++lastSkuId),
    remove: (goods: Goods) => void all.splice(all.indexOf(goods), 1),
    byId: (id: string | undefined) => all.find((goods) => goods.id === id),
    /** The first goods whose name holds this text. */
    named: (text: string) => all.find((goods) => goods.name.includes(text)),
    /** The same among what suppliers offer to franchise stores. */
    supplied: (text: string) => all.find((goods) => supplyKind(goods) && goods.name.includes(text)),
    /** A specification with the goods that it belongs to. */
    bySku(id: string | undefined) {
      for (const goods of all) {
        const sku = goods.skus.find((each) => each.id === id)
        if (sku) return { goods, sku }
      }
      return undefined
    },
  }
}

export const stockOf = (goods: Goods) => goods.skus.reduce((sum, sku) => sum + sku.stock, 0)
export const soldOf = (goods: Goods) => goods.skus.reduce((sum, sku) => sum + sku.sold, 0)
export const cheapest = ({ skus }: Goods) => skus.reduce((best, sku) => (sku.price < best.price ? sku : best))
export const lowestPrice = (goods: Goods) => cheapest(goods).price

/** As what a supplier offers goods to franchise stores. */
export function supplyKind({ franchise, productType, forStores, suppliedBy }: Omit<Goods, 'skus'>) {
  if (suppliedBy) return undefined
  if (franchise) return 'green'
  if (productType === 3) return 'quick'
  return forStores && productType === 1 ? 'voucher' : undefined
}

/** On the shelf, so that everybody can open its page. */
export const isShelved = ({ state }: Goods) =>
  state === 'selling' || state === 'coming' || state === 'stopped'
export const shelfState = (goods: Goods): ShelfState =>
  goods.state === 'review' ? 2 : goods.state === 'refused' ? 3 : isShelved(goods) ? 1 : 0
/** Shoppers find it. */
export const isListed = ({ state, forStores }: Goods) =>
  !forStores && (state === 'selling' || state === 'coming')
