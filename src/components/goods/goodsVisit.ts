import { addressOf, readQuery, type Query } from '@/kit'
import type { GoodsRecord } from '@/common/api/goods'

/** How somebody has come to goods: it decides on which terms they are sold to him. */
export interface GoodsVisit {
  /** Of the goods; in a flash sale, of their entry there. */
  id: string
  /** 0 ordinary, 1 for pick-up vouchers, 2 in a flash sale, 3 sold directly. */
  productType: string
  /** Shared goods are sold under rules of their own. */
  isShared: boolean
  flashSale?: {
    /** "1" when it ran as the goods were tapped. */
    isToday: string
    /** "null" in a sale without time frames. */
    timeFrameId: string
  }
  /** The anchor in whose live room they were offered. */
  anchorId?: string
  /** Who has recommended them, and by which of his shares. */
  salesmanId?: string
  shareIdentity?: string
  /** Found in a shop's own list. */
  isOfShop: boolean
  isSinglePurchase: boolean
  /** An offer that is bought as it stands, without a choice of specifications. */
  isOffer: boolean
  /** Asks for a place in the cart at once. */
  startsWithCart: boolean
  /** The back gesture leads to the home tab. */
  leavesForHome: boolean
  /** All of this as a query, for another page about the same goods. */
  terms: Query
  /** The query that leads somebody else to the same goods. */
  shareQuery: string
}

/** Reads the query of a goods page. Codes have it as a whole in `scene`. */
export function readGoodsVisit({ scene, ...query }: Query): GoodsVisit {
  const terms = scene ? { ...query, ...readQuery(scene) } : query
  const { id = '', t, d = '0', m = 'null', uid, salesmanId, shareIdentity, type } = terms
  return {
    id,
    productType: t || known(terms.productType) || '0',
    isShared: terms.salesModeId === '1' || terms.salesModeId === '4',
    flashSale: t ? { isToday: d, timeFrameId: m } : undefined,
    anchorId: uid,
    salesmanId,
    shareIdentity,
    isOfShop: terms.goodsType === '1',
    isSinglePurchase: type === 'one',
    isOffer: type === '10',
    startsWithCart: 'showCat' in terms,
    leavesForHome: terms.typewx === '1',
    terms,
    shareQuery: addressOf('', uid ? { id, uid } : t ? { id, t, d, m } : { id, salesmanId }).slice(1),
  }
}

/**
 * The goods themselves decide what they are sold for: a link may know nothing of it, or something else. Whose they are
 * to sell, and the hours of a flash sale, belong to the link.
 */
export function resolveGoodsVisit(
  visit: GoodsVisit,
  { productType }: Pick<GoodsRecord, 'productType'>,
): GoodsVisit {
  if (visit.flashSale || productType === undefined || productType === null) return visit
  const isVoucher = Number(productType) === 1
  return {
    ...visit,
    productType: String(productType),
    // Goods for vouchers are shared ones, also in a shop's own list.
    isShared: visit.isShared || isVoucher,
    isOfShop: visit.isOfShop && !isVoucher,
  }
}

/** Lists write a missing value as a word. */
const known = (value: string | undefined) => (value === 'null' || value === 'undefined' ? undefined : value)
