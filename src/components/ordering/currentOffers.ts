import { cartApi } from '@/common/api/cart'
import { bindApi } from '@/common/api/endpoint'
import { goodsApi } from '@/common/api/goods'
import { purchasingApi } from '@/common/api/purchasing'
import { decimalMath } from '@/common/decimal'
import type { OrderSkuData, OrderSkuLine } from '@/common/orders/skuData'
import { dataOf, resultOf } from '@/common/reply'
import type { Services } from '@/common/services'
import { currentUser } from '@/common/signIn/user'
import type { OrderTerms } from './orderTerms'

type Offer = Partial<Pick<OrderSkuLine, 'price' | 'count' | 'isMissingInCart'>>
/** Returns the current price and stock of a specification, if known. */
type OfferOf = (line: OrderSkuLine) => Promise<Offer | undefined>

/**
 * Returns the selected goods with their current price and stock. Quantities that the buyer changes in the meantime are
 * kept.
 */
export async function withCurrentOffers(data: () => OrderSkuData, offerOf: OfferOf): Promise<OrderSkuData> {
  const lines = data().skuData.flatMap(({ arr }) => arr)
  const offers = new Map(
    await Promise.all(lines.map(async (line) => [line.goodsid, await offerOf(line)] as const)),
  )
  function withOffer(line: OrderSkuLine) {
    const { price = line.price, count = line.count, isMissingInCart } = offers.get(line.goodsid) ?? {}
    return { ...line, price, count, isMissingInCart }
  }
  const current = data()
  return {
    ...current,
    skuData: current.skuData.map((shop) => ({ ...shop, arr: shop.arr.map(withOffer) })),
  }
}

/** Current offers of the mall, from the same records as the page where the goods were selected. */
export function mallOfferOf(services: Services, data: OrderSkuData, terms: OrderTerms): OfferOf {
  const { queryGoodsSalesVolumes, getActivityProductById } = bindApi(goodsApi, services)
  if (terms.isFlashSale)
    return async ({ id: goodsId }) => {
      const sale = await dataOf(getActivityProductById({ goodsId, isToday: 1 }))
      const { seckillPrice, seckillQuantity: count } = sale ?? {}
      return { price: seckillPrice && decimalMath.round(decimalMath.multiply(seckillPrice, '0.01')), count }
    }
  const { isSharedGoods = Number(Number(terms.isPubGoods) === 1) } = data
  async function offerOf({ id: goods_id, goodsid }: OrderSkuLine) {
    const stock = await dataOf(queryGoodsSalesVolumes({ goods_id, isSharedGoods }))
    const sku = stock?.repository?.find(({ id }) => id === goodsid)
    return sku && { price: terms.isPurchase ? sku.cost_price : sku.price, count: sku.count }
  }
  return terms.isFromCart ? cartOfferOf(services, data, offerOf) : offerOf
}

/** Current offers for goods from a cart. Goods that are missing there may have been ordered on another phone. */
function cartOfferOf(services: Services, { purchaseCart }: OrderSkuData, offerOf: OfferOf): OfferOf {
  const api = bindApi({ ...cartApi, ...purchasingApi }, services)
  const { userId = '' } = currentUser() ?? {}

  /** Resolves to undefined when the cart cannot be read. */
  async function loadCart() {
    if (purchaseCart === undefined) {
      const { reply } = await resultOf(api.getCartGoods({ selectedGids: '', userId }))
      if (!reply) return undefined
      const lines = (reply.data ?? []).flatMap(({ products }) => products ?? [])
      return lines.map(({ id, price, kcount, canBuy }) => ({ id, price, count: canBuy === 1 ? kcount : 0 }))
    }
    const { reply } = await resultOf(api.listPurchaseCart({ id: userId, productType: purchaseCart }))
    if (!reply) return undefined
    const lines = (reply.data?.shopInfoList ?? []).flatMap(({ productList }) => productList ?? [])
    return lines.map(({ repositoryId, repositoryPrice: price, repositoryCount: count }) => ({
      id: repositoryId,
      price,
      count,
    }))
  }

  const cart = loadCart()
  return async (line) => {
    const lines = await cart
    const found = lines?.find(({ id }) => id === line.goodsid)
    return found ?? { ...(await offerOf(line)), isMissingInCart: lines !== undefined }
  }
}
