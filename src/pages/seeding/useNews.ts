import { computed, reactive, ref } from 'vue'
import { useApi } from '@/common/api/endpoint'
import { feedApi, type NewsItem } from '@/common/api/feed'
import { uniqueBy } from '@/common/lists'
import { usePagedList, type PagedList } from '@/components/usePagedList'

/** Null means all zones. */
type ZoneId = string | null
const allZones: { id: ZoneId; name: string } = { id: null, name: '全部' }

/** The news of the feed, from all zones or one. */
export function useNews() {
  const api = useApi(feedApi)
  const found = usePagedList(() => api.listZones({ zoneType: 2 }), { whole: true })
  const zones = computed(() =>
    found.rows.length ? uniqueBy([allZones, ...found.rows], ({ name }) => name) : [],
  )
  const zoneId = ref<ZoneId>(null)
  const list: PagedList<NewsItem> = usePagedList(
    (page) => {
      // Retries the zones together with the news.
      if (found.failed) void found.reload()
      return api.pageNews({ ...page, total: list.total ?? 0, zoneId: zoneId.value })
    },
    { by: 'pageNo' },
  )

  return reactive({
    list,
    zones,
    zoneId,
    choose(id: ZoneId) {
      zoneId.value = id
      return list.restart()
    },
    reload() {
      zoneId.value = null
      return Promise.all([found.reload(), list.reload()])
    },
  })
}
