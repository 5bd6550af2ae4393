import { onPullDownRefresh, onReachBottom, onShow } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import { liveRoomsApi, type LiveRoom } from '@/common/api/liveRooms'
import { usePagedList, type PagedList } from '../usePagedList'

/** Who is live, who will be, and what can be watched again: the list of a page, which grows at its end. */
export function useRoomList() {
  const api = useApi(liveRoomsApi)
  const rooms: PagedList<LiveRoom> = usePagedList(
    (page) => {
      // A further page begins where the last one has ended.
      const createdTime = (page.pageNo > 1 && rooms.rows.at(-1)?.createdTime) || ''
      return api.listForAudience({ ...page, createdTime, ownerId: '' })
    },
    { by: 'pageNo', pageSize: 20, whole: false },
  )
  onShow(rooms.reload)
  onReachBottom(rooms.next)
  onPullDownRefresh(rooms.reload)
  return rooms
}
