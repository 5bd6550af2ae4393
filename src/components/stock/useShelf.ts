import { hideLoading, showLoading, toast } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import { stockGoodsApi, type StockGoods, type StockSpecification } from '@/common/api/stockGoods'
import type { ApiEnvelope } from '@/common/reply'
import { isOnShelf } from '@/common/stockGoods'
import { useSubmit } from '../useSubmit'

/**
 * Puts goods on the shelf or takes them off, and stops the sale of single specifications: of goods that one supplies,
 * or that one has bought. The record shows each change; `onShelved` hears of goods that have come or gone.
 *
 *   const shelf = useShelf('supply', (goods) => ...)
 *   <button :disabled="shelf.shelve.busy" @click="shelf.shelve(goods)">下架</button>
 *   <sale-settings v-model:show="selling" :goods="chosen" :shelf="shelf" />
 */
export function useShelf(goodsType: 'supply' | 'shared', onShelved: (goods: StockGoods) => unknown) {
  const api = useApi(stockGoodsApi)

  const shelve = useSubmit(async (goods: StockGoods) => {
    const soldOut = isOnShelf(goods) ? 0 : 1
    const { id: productId, productType } = goods
    const wish = { productId, soldOut, goodsType, ...(goodsType === 'shared' && { productType }) } as const
    if (!(await isDone(api.goodShelf(wish)))) return
    goods.soldOut = soldOut
    await onShelved(goods)
  })

  const sell = useSubmit(async (specification: StockSpecification) => {
    const canBuy = specification.can_buy ? 0 : 1
    if (await isDone(api.salesSetup({ repositoryId: specification.id, canBuy })))
      specification.can_buy = canBuy
  })

  return { shelve, sell }
}
export type Shelf = ReturnType<typeof useShelf>

/** Covers the page until the server has answered, and tells what it says. */
export async function isDone(answer: Promise<ApiEnvelope>) {
  showLoading('加载中')
  const reply = await answer.finally(hideLoading)
  void toast(reply.message)
  return reply.success
}
