import { watch } from 'vue'
import { collectionsApi } from '@/common/api/collections'
import { useApi } from '@/common/api/endpoint'
import type { Goods } from '../goods/useGoods'
import { useCollect } from './useCollect'

export function useGoodsCollect(goods: Goods) {
  const api = useApi(collectionsApi)
  const collect = useCollect(async () => {
    const reply = await api.toggleCollect({ productId: goods.record?.product || goods.visit.id })
    return { reply, now: reply?.code === 'success' }
  })
  watch(
    () => goods.record,
    (record) => (collect.collected = Number(record?.collection) === 1),
    { immediate: true },
  )
  return collect
}
