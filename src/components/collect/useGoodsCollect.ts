import { watch } from 'vue'
import { collectionsApi } from '@/common/api/collections'
import { useApi } from '@/common/api/endpoint'
import type { LoadedGoods } from '../goods/useGoods'
import { useCollect } from './useCollect'

export function useGoodsCollect(goods: LoadedGoods) {
  const api = useApi(collectionsApi)
  const isCollected = () => goods.record && goods.record.collection === 1
  const collect = useCollect({
    async loadState() {
      const previous = goods.record
      await goods.load()
      return goods.record === previous ? undefined : isCollected()
    },
    async change() {
      const reply = await api.toggleCollect({ productId: goods.record?.product || goods.visit.id })
      const now = reply?.code === 'success'
      if (reply?.success && goods.record) goods.record = { ...goods.record, collection: now ? 1 : 0 }
      return { reply, now }
    },
  })
  watch(
    () => goods.record,
    () => (collect.collected = isCollected()),
    { immediate: true },
  )
  return collect
}
