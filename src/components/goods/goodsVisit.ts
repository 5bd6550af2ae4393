import { addressOf, readQuery, type Query } from '@/kit'
import type { GoodsRecord } from '@/common/api/goods'

/** How the user reached a goods page, which determines the terms of sale. */
export interface GoodsVisit {
  /** The id of the goods, or of their entry in a flash sale. */
  id: string
  /** 0: regular, 1: paid with pick-up vouchers, 2: flash sale, 3: sold directly. */
  productType: string
  /** Shared goods have their own rules of sale. */
  isShared: boolean
  flashSale?: {
    /** "1" if the sale was running when the goods were tapped. */
    isToday: string
    /** "null" in a sale without time frames. */
    timeFrameId: string
  }
  /** The anchor of the live room that offered the goods. */
  anchorId?: string
  /** Shown in the live room itself. */
  isInRoom: boolean
  /** The salesperson who recommended the goods, and the share that led here. */
  salesmanId?: string
  shareIdentity?: string
  /** Opened from a shop's own list. */
  isOfShop: boolean
  isSinglePurchase: boolean
  /** An offer that is bought as it is, without a choice of specifications. */
  isOffer: boolean
  /** Opens the sheet to add the goods to the cart at once. */
  startsWithCart: boolean
  /** The back gesture opens the home tab. */
  leavesForHome: boolean
  /** The query parameters, for other pages about the same goods. */
  terms: Query
  /** The query with which another user opens the same goods. */
  shareQuery: string
}

/** Reads the query of a goods page. QR codes contain the whole query in `scene`. */
export function readGoodsVisit({ scene, ...query }: Query): GoodsVisit {
  const terms = scene ? { ...query, ...readQuery(scene) } : query
  const { id = '', t, d = '0', m = 'null', uid, salesmanId, shareIdentity, type } = terms
  const isShared = terms.salesModeId === '1' || terms.salesModeId === '4'
  // The record identifies shared goods only if they cost vouchers.
  const salesModeId = isShared && terms.productType !== '1' ? terms.salesModeId : undefined
  return {
    id,
    productType: t || presentValue(terms.productType) || '0',
    isShared,
    flashSale: t ? { isToday: d, timeFrameId: m } : undefined,
    anchorId: uid,
    isInRoom: 'roomNumber' in terms,
    salesmanId,
    shareIdentity,
    isOfShop: terms.goodsType === '1',
    isSinglePurchase: type === 'one',
    isOffer: type === '10',
    startsWithCart: 'showCat' in terms,
    leavesForHome: terms.typewx === '1',
    terms,
    shareQuery: addressOf(
      '',
      uid ? { id, uid } : t ? { id, t, d, m } : { id, salesmanId, salesModeId },
    ).slice(1),
  }
}

/**
 * Corrects the terms of sale with the loaded record, because links may lack the product type or contain a wrong one.
 * The salesperson and the flash sale are taken from the link.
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
    // Voucher goods are always shared ones, also in a shop's own list.
    isShared: visit.isShared || isVoucher,
    isOfShop: visit.isOfShop && !isVoucher,
  }
}

/** Lists write missing values as "null" or "undefined". */
const presentValue = (value: string | undefined) =>
  value === 'null' || value === 'undefined' ? undefined : value
