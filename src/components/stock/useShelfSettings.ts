import { hideLoading, showLoading, toast } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import { stockGoodsApi, type StockGoods, type StockSpecification } from '@/common/api/stockGoods'
import type { ApiEnvelope } from '@/common/reply'
import { isOnShelf, typeOf } from '@/common/goods/stockGoods'
import { useSubmit } from '../useSubmit'

/**
 * Puts goods on the shelf or takes them off, and stops the sale of single specifications: of goods that one supplies,
 * or that one has bought. Their list is read anew in any case: a lost answer may have been a good one.
 *
 *   const shelf = useShelf('supply', list.refresh)
 *   <button :disabled="shelf.shelve.busy" @click="shelf.shelve(goods)">下架</button>
 *   <sale-settings v-model:show="selling" :goods="chosen" :shelf="shelf" />
 */
export function useShelfSettings(goodsType: 'supply' | 'shared', reload: () => Promise<unknown>) {
  const api = useApi(stockGoodsApi)

  async function change(answer: Promise<ApiEnvelope>) {
    try {
      await isDone(answer)
    } finally {
      await reload()
    }
  }

  const shelve = useSubmit((goods: StockGoods) => {
    const soldOut = isOnShelf(goods) ? 0 : 1
    const wish = { productId: goods.id, soldOut, goodsType } as const
    return change(api.goodShelf(goodsType === 'shared' ? { ...wish, productType: typeOf(goods) } : wish))
  })
  const sell = useSubmit(({ id: repositoryId, can_buy }: StockSpecification) =>
    change(api.salesSetup({ repositoryId, canBuy: can_buy ? 0 : 1 })),
  )

  return { shelve, sell }
}
export type ShelfSettings = ReturnType<typeof useShelfSettings>

/** Covers the page until the server has answered, and tells what it says. */
export async function isDone(answer: Promise<ApiEnvelope>) {
  showLoading('加载中')
  const reply = await answer.finally(hideLoading)
  void toast(reply.message)
  return reply.success
}
