import { shallowReactive } from 'vue'
import { useApi } from '@/common/api/endpoint'
import { roomGoodsApi, type ExplainedGoods, type RoomGoods } from '@/common/api/roomGoods'
import { responseOf } from '@/common/reply'
import { isRunning, type LiveRoomStatus } from '@/common/roomStates'

/** Goods on the shelf, as they stand there: the place stays, whatever is explained first. */
export interface ShelfGoods extends RoomGoods {
  number: number
}

/** Goods of a room, as they are tapped there: by their id, with the anchor's and the room's number. */
export interface LiveGoodsRef {
  id: string
  uid: string
  roomNumber: string
}

/** The goods that a room offers, and the one that its anchor explains. Once a room is over, none is explained. */
export function useRoomShelf(room: () => { no: string; status: LiveRoomStatus }) {
  const no = () => room().no
  const api = useApi(roomGoodsApi)
  const shelf = shallowReactive({
    goods: [] as ShelfGoods[],
    /** The goods of the card that lies over the picture. */
    explained: undefined as ExplainedGoods | undefined,
    /**
     * What is being explained then stands first: nothing moves under a finger. Answers whether there are goods, and
     * nothing when no answer came, of which the user has been told.
     */
    async load() {
      const reply = await responseOf(api.listAnchorGoods({ dreamerLiveNo: no() }))
      if (!reply) return undefined
      if (!reply.success || !reply.data?.length) return false
      const explains = isRunning(room().status)
      shelf.goods = reply.data
        .map((each, index) => ({
          ...each,
          number: index + 1,
          introduce: Number(explains && Boolean(each.introduce)) as 0 | 1,
        }))
        .sort((one, other) => other.introduce - one.introduce)
      return true
    },
    async loadExplained() {
      const reply = await responseOf(api.getIntroduceGoods({ dreamerLiveNo: no() }))
      if (reply?.success) shelf.explained = reply.data?.id ? reply.data : undefined
    },
    hear(news: Partial<ExplainedGoods>) {
      shelf.explained = news?.id ? (news as ExplainedGoods) : undefined
      shelf.goods = shelf.goods.map((each) => ({
        ...each,
        introduce: Number(each.productId === news?.id) as 0 | 1,
      }))
    },
  })
  return shelf
}
