import { bindApi } from '@/common/api/endpoint'
import { goodsApi } from '@/common/api/goods'
import type { OrderSkuData, OrderSkuLine } from '@/common/orders/skuData'
import { dataOf } from '@/common/reply'
import type { Services } from '@/common/services'
import type { OrderTerms } from './orderTerms'

/** The chosen goods at what they cost now, and what is left of them. Flash sales stay as they were told. */
export async function asOfferedNow(
  services: Services,
  data: OrderSkuData,
  { isFlashSale, isPurchase, isPubGoods }: OrderTerms,
): Promise<OrderSkuData> {
  if (isFlashSale) return data
  const { queryGoodsSalesVolumes } = bindApi(goodsApi, services)
  const isSharedGoods = Number(Number(isPubGoods) === 1)

  async function renewed(line: OrderSkuLine) {
    const stock = await dataOf(queryGoodsSalesVolumes({ goods_id: line.id, isSharedGoods }))
    const sku = stock?.repository?.find(({ id }) => String(id) === String(line.goodsid))
    const price = (isPurchase ? sku?.cost_price : sku?.price) ?? line.price
    return { ...line, price, count: sku?.count ?? line.count }
  }
  const skuData = data.skuData.map(async (shop) => ({
    ...shop,
    arr: await Promise.all(shop.arr.map(renewed)),
  }))
  return { ...data, skuData: await Promise.all(skuData) }
}
