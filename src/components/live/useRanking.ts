import { onScopeDispose, shallowReactive } from 'vue'
import { useApi } from '@/common/api/endpoint'
import { giftsApi, type TopGifter } from '@/common/api/gifts'

/** News of the ranking count at most so often, in ms; the last of them always does. */
const pace = 4000

/** Who has given most in a room. */
export function useRanking(room: () => { ownerId: string; no: string }) {
  const { getTopRankingList } = useApi(giftsApi)
  let latest: TopGifter[] | undefined
  let timer: ReturnType<typeof setTimeout> | undefined

  const ranking = shallowReactive({
    list: [] as TopGifter[],
    async load() {
      const { ownerId, no: roomNo } = room()
      const reply = await getTopRankingList({ ownerId, roomNo })
      if (reply?.success) ranking.list = reply.data ?? []
    },
    hear(list: TopGifter[] | null) {
      latest = list ?? []
      timer ??= setTimeout(() => {
        timer = undefined
        ranking.list = latest ?? []
      }, pace)
    },
  })
  onScopeDispose(() => clearTimeout(timer))
  return ranking
}
