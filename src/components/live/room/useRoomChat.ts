import { onScopeDispose, shallowReactive } from 'vue'
import type { GivenGift } from '@/common/api/roomMessages'

/** A line of the chat: a comment, a gift or a system message. */
export interface ChatLine {
  key: number
  accountId?: string
  name: string
  avatar?: string
  text: string
  gift?: GivenGift
  isOwn?: boolean
  /** Written by the mall's staff. */
  isStaff?: boolean
}

/** Maximum number of lines kept. */
const maxMessages = 150
/** Interval at which new lines are added, in ms. Adding each on its own would rerender too often in a busy room. */
const interval = 250

export type RoomChat = ReturnType<typeof useRoomChat>

/** The chat of a room. While the user reads earlier lines, new ones are held back and counted. */
export function useRoomChat() {
  let last = 0
  let waiting: ChatLine[] = []
  let timer: ReturnType<typeof setTimeout> | undefined

  function show() {
    timer = undefined
    if (talk.isHeld || !waiting.length) return
    talk.lines = [...talk.lines, ...waiting].slice(-maxMessages)
    waiting = []
  }

  const talk = shallowReactive({
    lines: [] as ChatLine[],
    /** Number of lines held back. */
    unread: 0,
    isHeld: false,
    add(line: Omit<ChatLine, 'key'>) {
      waiting.push({ ...line, key: ++last })
      if (waiting.length > maxMessages) waiting.shift()
      if (talk.isHeld) talk.unread++
      else timer ??= setTimeout(show, interval)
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
