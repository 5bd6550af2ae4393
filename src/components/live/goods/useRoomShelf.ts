import { shallowReactive } from 'vue'
import { useApi } from '@/common/api/endpoint'
import { roomGoodsApi, type ExplainedGoods, type RoomGoods } from '@/common/api/roomGoods'
import { responseOf } from '@/common/reply'
import { isRunning, type LiveRoomStatus } from '@/common/roomStates'
import { latestResult } from '../../latestResult'

/** Goods on the shelf. `number` is their position in the anchor's list, whichever goods are shown first. */
export interface ShelfGoods extends RoomGoods {
  number: number
}

/** Identifies goods of a live room by their id, the anchor's id (`uid`) and the room number. */
export interface LiveGoodsRef {
  id: string
  uid: string
  roomNumber: string
}

/** The goods of a room, and those that the anchor is presenting. After the broadcast none are being presented. */
export function useRoomShelf(room: () => { no: string; status?: LiveRoomStatus }) {
  const no = () => room().no
  const api = useApi(roomGoodsApi)
  const latestExplained = latestResult(() => shelf.explained)
  const shelf = shallowReactive({
    goods: [] as ShelfGoods[],
    /** The goods of the card over the picture. */
    explained: undefined as ExplainedGoods | undefined,
    /**
     * Loads the goods, those being presented first. The order changes only here, so that no row moves while the user
     * taps. The card of the presented goods returns if the viewer has closed it. Resolves to whether there are any
     * goods, or to `undefined` when the request failed and the user has seen the error.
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
          introduce: explains && Boolean(each.introduce),
        }))
        .sort((one, other) => Number(other.introduce) - Number(one.introduce))
      const [first] = shelf.goods
      if (first?.introduce)
        shelf.explained = {
          id: first.productId,
          liveGoodsId: first.id,
          imageUrl: first.imgUrl,
          name: first.productName,
          price: first.price,
        }
      return true
    },
    async loadExplained() {
      const result = await latestExplained(() => api.getIntroduceGoods({ dreamerLiveNo: no() }))
      if (result?.reply) shelf.present(result.reply.data?.id ? result.reply.data : undefined)
    },
    /** Shows these goods as the ones being presented. */
    present(goods: ExplainedGoods | undefined) {
      shelf.explained = goods
      shelf.goods = shelf.goods.map((each) => ({ ...each, introduce: each.productId === goods?.id }))
    },
  })
  return shelf
}
