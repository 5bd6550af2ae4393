import { onScopeDispose } from 'vue'
import { createBus } from '@/common/eventBus'
import type { LiveGoodsRef } from '../live/goods/useRoomShelf'

/**
 * Events that a room of the mini program sends to its page. In a mini program the room is a plug-in that reaches its
 * page only through this bus. Here `<port-room>` takes its place and sends the same events.
 */
interface LiveEvents {
  /** A tap on goods. */
  customEvent: LiveGoodsRef
  /** A tap on the buy button. The specification is yet to be chosen. */
  payfor: LiveGoodsRef
}

export const liveEventBus = createBus<LiveEvents>()

/** Handles an event of the room with this number. Pages below may have other rooms open. */
export const useLiveEvent = (
  name: keyof LiveEvents,
  roomNo: string,
  handler: (goods: LiveGoodsRef) => unknown,
) => onScopeDispose(liveEventBus.on(name, (goods) => goods.roomNumber === roomNo && handler(goods)))
