import { onScopeDispose, shallowReactive } from 'vue'
import type { GivenGift } from '@/common/api/roomMessages'

/** A line of a room's talk: what somebody says or gives, or a word of the mall. */
export interface ChatLine {
  key: number
  accountId?: string
  name: string
  avatar?: string
  text: string
  gift?: GivenGift
  isOwn?: boolean
}

/** So many lines stay to be read. */
const most = 150
/** How often new ones appear, in ms: a crowd would otherwise draw the screen anew for each of its words. */
const pace = 250

export type RoomChat = ReturnType<typeof useRoomChat>

/** The talk of a room. While somebody reads earlier lines, new ones wait and are counted. */
export function useRoomChat() {
  let last = 0
  let waiting: ChatLine[] = []
  let timer: ReturnType<typeof setTimeout> | undefined

  function show() {
    timer = undefined
    if (talk.isHeld || !waiting.length) return
    talk.lines = [...talk.lines, ...waiting].slice(-most)
    waiting = []
  }

  const talk = shallowReactive({
    lines: [] as ChatLine[],
    /** How many lines have come since it is held. */
    unread: 0,
    isHeld: false,
    add(line: Omit<ChatLine, 'key'>) {
      waiting.push({ ...line, key: ++last })
      if (waiting.length > most) waiting.shift()
      if (talk.isHeld) talk.unread++
      else timer ??= setTimeout(show, pace)
    },
    hold: () => void (talk.isHeld = true),
    follow() {
      talk.isHeld = false
      talk.unread = 0
      show()
    },
  })
  onScopeDispose(() => clearTimeout(timer))
  return talk
}
