import type { GoodsSpecification, ShelfState } from '../../../src/common/api/merchantGoods'
import { productTypes } from './categories'
import { goodsInReview, goodsTable } from './goodsTable'
import { goodsOfRanges } from './ranges'
import { readGoods } from './readGoods'
import { zoneTable } from './zoneTable'
import type { Stocked } from './stock'

/** A specification of goods, which is what buyers order. All prices are in fen. */
export interface Sku extends Stocked {
  id: string
  name: string
  price: number
  /** The franchise store's purchase price. */
  cost: number
  /** The price elsewhere, for comparison. */
  marketPrice: number
  picture: string
  /** Sale of this specification is paused while the others are available. */
  stopped?: boolean
}

export interface Goods {
  id: string
  shopId: string
  typeId: string
  name: string
  /** Selling point in one line. */
  point: string
  /** The main picture comes first. */
  pictures: string[]
  /** Plays in a floating window on the goods page, and in the shop's list of videos. */
  video?: string
  /** Plays in the picture gallery of the goods page. */
  galleryVideo?: string
  /** The description, as HTML. */
  detail: string
  /** 0 ordinary, 1 for pick-up vouchers, 3 sold directly by the maker. */
  productType: 0 | 1 | 3
  /** 1 and 4 are shared goods; 4 with product type 1 are voucher goods. */
  salesModeId?: 1 | 4
  /** The salesperson's commission in percent of the price. */
  commission: number
  /** Sold directly by the mall's own store, which ships all of them and enforces the minimum quantity. */
  ofMall?: boolean
  /** Belongs to the franchise stores' own programme. */
  franchise: boolean
  /** Only franchise stores can buy these goods. */
  forStores?: boolean
  /** The supplier's goods that a franchise store has bought and resells here. */
  suppliedBy?: { shopId: string; goodsId: string }
  /** Goods that a shop submits are reviewed by the mall before they are on sale. */
  state: 'selling' | 'coming' | 'off' | 'stopped' | 'expired' | 'review' | 'refused'
  /** Why the mall has refused the goods. */
  refusal?: string
  /** After approval, the goods are shown but not sold yet. */
  startsLater?: boolean
  /** Specifications that the SKUs combine. Missing for goods with a single SKU. */
  specifications?: GoodsSpecification[]
  /** 1 pick-up at the shop, 2 parcel, 3 courier within the city. */
  delivery: string
  /** Minimum quantity of an order. */
  minimum: number
  refundable: boolean
  /** Whether points can be used for payment. */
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

/** Varies the first picture of goods from the same range. */
function turned(goods: Goods, place: number): Goods {
  const first = place % goods.pictures.length
  return { ...goods, pictures: [...goods.pictures.slice(first), ...goods.pictures.slice(0, first)] }
}

/** Goods that the franchise store sells for vouchers come from two suppliers, which offer them to all stores. */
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
    /** Adds a shop's new goods at the front. Resold goods are added at the end, behind their original. */
    add(fields: Omit<Goods, 'id'>) {
      const goods: Goods = { ...fields, id: String(++lastId) }
      if (goods.suppliedBy) all.push(goods)
      else all.unshift(goods)
      return goods
    },
    /** Never reuses the id of a deleted SKU, which may still be in carts. */
    nextSkuId: () => String(++lastSkuId),
    remove: (goods: Goods) => void all.splice(all.indexOf(goods), 1),
    byId: (id: string | undefined) => all.find((goods) => goods.id === id),
    /** The first goods whose name contains the text. */
    named: (text: string) => all.find((goods) => goods.name.includes(text)),
    /** The same among goods that suppliers offer to franchise stores. */
    supplied: (text: string) => all.find((goods) => supplyKind(goods) && goods.name.includes(text)),
    /** Finds a specification together with its goods. */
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

/** The kind of purchase as which a supplier offers these goods to franchise stores. */
export function supplyKind({ franchise, productType, forStores, suppliedBy }: Omit<Goods, 'skus'>) {
  if (suppliedBy) return undefined
  if (franchise) return 'green'
  if (productType === 3) return 'quick'
  return forStores && productType === 1 ? 'voucher' : undefined
}

/** Whether the goods page can be opened. */
export const isOnShelf = ({ state }: Goods) =>
  state === 'selling' || state === 'coming' || state === 'stopped'
export const shelfState = (goods: Goods): ShelfState =>
  goods.state === 'review' ? 2 : goods.state === 'refused' ? 3 : isOnShelf(goods) ? 1 : 0
/** Whether shoppers can find the goods. */
export const isListed = ({ state, forStores }: Goods) =>
  !forStores && (state === 'selling' || state === 'coming')
