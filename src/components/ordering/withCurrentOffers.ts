import { bindApi } from '@/common/api/endpoint'
import { goodsApi } from '@/common/api/goods'
import type { OrderSkuData, OrderSkuLine } from '@/common/orders/skuData'
import { dataOf } from '@/common/reply'
import type { Services } from '@/common/services'
import type { OrderTerms } from './orderTerms'

/** Returns the current price and stock of a specification, if known. */
type OfferOf = (line: OrderSkuLine) => Promise<Partial<Pick<OrderSkuLine, 'price' | 'count'>> | undefined>

/** Returns the selected goods with their current price and stock. */
export async function withCurrentOffers(data: OrderSkuData, offerOf: OfferOf): Promise<OrderSkuData> {
  async function withOffer(line: OrderSkuLine) {
    const { price = line.price, count = line.count } = (await offerOf(line)) ?? {}
    return { ...line, price, count }
  }
  const skuData = data.skuData.map(async (shop) => ({
    ...shop,
    arr: await Promise.all(shop.arr.map(withOffer)),
  }))
  return { ...data, skuData: await Promise.all(skuData) }
}

/** Current offers of the mall. Flash sales keep the price and stock that the page received. */
export function mallOfferOf(
  services: Services,
  { isFlashSale, isPurchase, isPubGoods }: OrderTerms,
): OfferOf {
  const { queryGoodsSalesVolumes } = bindApi(goodsApi, services)
  const isSharedGoods = Number(Number(isPubGoods) === 1)
  return async ({ id: goods_id, goodsid }) => {
    if (isFlashSale) return undefined
    const stock = await dataOf(queryGoodsSalesVolumes({ goods_id, isSharedGoods }))
    const sku = stock?.repository?.find(({ id }) => id === goodsid)
    return sku && { price: isPurchase ? sku.cost_price : sku.price, count: sku.count }
  }
}
