import { onScopeDispose } from 'vue'
import { createBus } from '@/common/eventBus'
import type { LiveGoodsRef } from '../live/goods/useRoomShelf'

/**
 * What a room of the port tells the page around it. A mini program brings rooms of its own, which know their page by
 * this bus alone: here `<port-room>` takes their place, and speaks as they do.
 */
interface LiveEvents {
  /** Somebody looks at goods. */
  customEvent: LiveGoodsRef
  /** Somebody buys them, and has yet to choose a specification. */
  payfor: LiveGoodsRef
}

export const liveEventBus = createBus<LiveEvents>()

/** Hears an event of the room of this number: another may be open on a page below. */
export const useLiveEvent = (
  name: keyof LiveEvents,
  roomNo: string,
  handler: (goods: LiveGoodsRef) => unknown,
) => onScopeDispose(liveEventBus.on(name, (goods) => goods.roomNumber === roomNo && handler(goods)))
