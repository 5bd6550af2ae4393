import { onPullDownRefresh, onReachBottom, onShow } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import { liveRoomsApi } from '@/common/api/liveRooms'
import { usePagedList } from '../usePagedList'

/** Who is live, who will be, and what can be watched again: the list of a page, which grows at its end. */
export function useRoomList() {
  const api = useApi(liveRoomsApi)
  /** When the last room of each page was made: the next page begins after it. */
  const ends: (string | undefined)[] = []
  const rooms = usePagedList(
    async (page) => {
      const createdTime = ends[page.pageNo - 1] ?? ''
      const reply = await api.listForAudience({ ...page, createdTime, ownerId: '' })
      if (reply?.success) ends[page.pageNo] = reply.data?.at(-1)?.createdTime
      return reply
    },
    { by: 'pageNo', pageSize: 20, whole: false },
  )
  onShow(rooms.refresh)
  onReachBottom(rooms.next)
  onPullDownRefresh(rooms.reload)
  return rooms
}
