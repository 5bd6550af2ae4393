import { bindApi } from '@/common/api/endpoint'
import { goodsApi } from '@/common/api/goods'
import type { OrderSkuData, OrderSkuLine } from '@/common/orders/skuData'
import { dataOf } from '@/common/reply'
import type { Services } from '@/common/services'
import type { OrderTerms } from './orderTerms'

/** What a specification costs now, and what is left of it, where that can be told. */
type OfferOf = (line: OrderSkuLine) => Promise<Partial<Pick<OrderSkuLine, 'price' | 'count'>> | undefined>

/** The chosen goods as they are offered now. */
export async function withCurrentOffers(data: OrderSkuData, offerOf: OfferOf): Promise<OrderSkuData> {
  async function renewed(line: OrderSkuLine) {
    const { price = line.price, count = line.count } = (await offerOf(line)) ?? {}
    return { ...line, price, count }
  }
  const skuData = data.skuData.map(async (shop) => ({
    ...shop,
    arr: await Promise.all(shop.arr.map(renewed)),
  }))
  return { ...data, skuData: await Promise.all(skuData) }
}

/** How the mall offers what is ordered there. Flash sales stay as they were told. */
export function mallOffers(services: Services, { isFlashSale, isPurchase, isPubGoods }: OrderTerms): OfferOf {
  const { queryGoodsSalesVolumes } = bindApi(goodsApi, services)
  const isSharedGoods = Number(Number(isPubGoods) === 1)
  return async ({ id: goods_id, goodsid }) => {
    if (isFlashSale) return undefined
    const stock = await dataOf(queryGoodsSalesVolumes({ goods_id, isSharedGoods }))
    const sku = stock?.repository?.find(({ id }) => String(id) === String(goodsid))
    return sku && { price: isPurchase ? sku.cost_price : sku.price, count: sku.count }
  }
}
