import type { OrderSkuData } from '@/common/orders/skuData'

/** What kind of purchase an order is. */
export interface OrderTerms {
  isPubGoods: number | string
  /** 0 ordinary goods, 1 for pick-up vouchers, 2 in a flash sale. */
  productType: number | undefined
  /** A franchise store buys. */
  isPurchase: boolean
  /** Of the programme's goods: they are filed as a purchase. */
  isFirmGood: boolean
  isFlashSale: boolean
  /** They cost vouchers, not money. */
  isVoucherGoods: boolean
  isFromCart: boolean
  /** Whose shelf the goods stand on. */
  anchorId: string | undefined
  /** The live room in which they are ordered. */
  roomNo: string | undefined
  goodsId: string | undefined
}

/**
 * The address of the page that confirms the order goes before what the goods' page has handed over, except that goods
 * for vouchers stay so, however the page was reached.
 */
export function orderTerms(data: OrderSkuData, query: Record<string, string>): OrderTerms {
  const isVoucherGoods = [query.productType, data.productType].some((type) => Number(type) === 1)
  const productType = isVoucherGoods ? 1 : query.productType || data.productType
  return {
    isPubGoods: isVoucherGoods ? 1 : (query.isPubGoods ?? data.isPubGoods ?? 0),
    productType: productType === undefined || productType === '' ? undefined : Number(productType),
    isPurchase: Boolean(query.redUrl),
    isFirmGood: data.isFirmGood ?? false,
    isFlashSale: String(data.productType) === '2',
    isVoucherGoods,
    isFromCart: data.type === 2,
    // An anchor's order takes no vouchers.
    anchorId: (!isVoucherGoods && query.uid) || undefined,
    roomNo: query.roomNo,
    goodsId: query.goods_id,
  }
}

/**
 * How goods can reach the buyer. What only comes by courier in the same city is sent as a parcel, and so is all that is
 * ordered from a cart or by a franchise store. Live rooms leave the courier out.
 */
export function deliveryOf(
  { type, skuData, isFirmGood }: OrderSkuData,
  { roomNo }: Pick<OrderTerms, 'roomNo'>,
) {
  const kinds = type === 2 || isFirmGood ? ['2'] : String(skuData[0]?.arr[0]?.delivery_type ?? '').split(',')
  return {
    pickUp: kinds.includes('1'),
    parcel: kinds.includes('2') || (!roomNo && (kinds.includes('3') || !kinds.includes('1'))),
    /** Even with an address, they are handed over at the shop or by it. */
    onlyByShop: kinds.includes('1') && !kinds.includes('2'),
  }
}
