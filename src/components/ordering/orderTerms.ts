import type { OrderSkuData } from '@/common/orders/skuData'

/** The kind of purchase, which decides how an order is priced, sent and paid. */
export interface OrderTerms {
  isPubGoods: number | string
  /** 0 ordinary goods, 1 for pick-up vouchers, 2 in a flash sale, 3 sold directly. */
  productType: number | undefined
  /** A franchise store is buying. */
  isPurchase: boolean
  /** Goods of the franchise programme. The server records their orders as purchases. */
  isFirmGood: boolean
  isFlashSale: boolean
  /** The goods cost vouchers, not money. */
  isVoucherGoods: boolean
  isFromCart: boolean
  /** The live anchor whose shelf offers the goods. */
  anchorId: string | undefined
  /** The live room in which the goods are ordered. */
  roomNo: string | undefined
  goodsId: string | undefined
  /** Paid by the mall's older payment API. */
  isOlderPay: boolean
}

/**
 * Reads the terms from the query of the confirmation page and from the data of the goods page. The query takes
 * precedence, except that goods for vouchers always cost vouchers.
 */
export function orderTerms(data: OrderSkuData, query: Record<string, string>): OrderTerms {
  const isVoucherGoods = [query.productType, data.productType].some((type) => Number(type) === 1)
  const productType = isVoucherGoods ? 1 : query.productType || data.productType
  // Orders for voucher goods from an anchor's shelf are ordinary ones.
  const anchorId = (!isVoucherGoods && query.uid) || undefined
  return {
    isPubGoods: isVoucherGoods ? 1 : (query.isPubGoods ?? data.isPubGoods ?? 0),
    productType: productType === undefined || productType === '' ? undefined : Number(productType),
    isPurchase: Boolean(query.redUrl),
    isFirmGood: data.isFirmGood ?? false,
    isFlashSale: String(data.productType) === '2',
    isVoucherGoods,
    isFromCart: data.type === 2,
    anchorId,
    roomNo: query.roomNo,
    goodsId: query.goods_id,
    isOlderPay: anchorId !== undefined && !query.roomNo,
  }
}

/**
 * How the goods can reach the buyer. Delivery by a same-city courier counts as a parcel; live rooms do not offer it.
 * Goods from a cart and goods of the franchise programme are always sent as a parcel.
 */
export function deliveryOf(
  { type, skuData, isFirmGood }: OrderSkuData,
  { roomNo }: Pick<OrderTerms, 'roomNo'>,
) {
  const kinds = type === 2 || isFirmGood ? ['2'] : String(skuData[0]?.arr[0]?.delivery_type ?? '').split(',')
  return {
    pickUp: kinds.includes('1'),
    parcel: kinds.includes('2') || (!roomNo && (kinds.includes('3') || !kinds.includes('1'))),
    /** The shop hands the goods over or delivers them itself, even when the order has an address. */
    onlyByShop: kinds.includes('1') && !kinds.includes('2'),
  }
}
