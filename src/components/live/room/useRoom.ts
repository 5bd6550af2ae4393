import { onScopeDispose, reactive, ref, shallowReactive } from 'vue'
import { toast } from '@/kit'
import type { RoomCounts } from '@/common/api/liveRooms'
import type { ExplainedGoods } from '@/common/api/roomGoods'
import type { GivenGift, RoomMessage, ChatText } from '@/common/api/roomMessages'
import { randomDelay } from '@/common/backoff'
import type { LiveRoomStatus } from '@/common/roomStates'
import { appConfig } from '@/common/settings'
import { liveAccount } from '@/common/signIn/liveAccount'
import { useLine } from '../../useLine'
import { useOnce } from '../../useOnce'
import { usePolling } from '../../usePolling'
import { createOwnGiftFilter } from '../gifts/ownGifts'
import { useRanking } from '../gifts/useRanking'
import { useRoomShelf } from '../goods/useRoomShelf'
import { readMessage, type RoomEventHandlers } from './readMessage'
import { roomProfile } from './roomProfile'
import { useRoomChat } from './useRoomChat'

interface RoomOnLine extends Partial<RoomCounts> {
  no: string
  status?: LiveRoomStatus
  ownerId: string
  imGroupId?: string
  userSig?: string
}

export type Room = ReturnType<typeof useRoom>

/** How long the latest viewer to join is announced, in ms. */
const tipDuration = 5000

/**
 * The state of a live room, for viewers and its anchor: chat, viewers, likes, gift ranking and goods. Pages can pass
 * handlers for further events.
 *
 *     const room = useRoom(() => entered.data, { ended: () => leave() })
 *     <talk-list :talk="room.talk" />
 */
export function useRoom(
  record: () => RoomOnLine,
  {
    onGift,
    onMissed,
    onRefused,
    ...handlers
  }: RoomEventHandlers & {
    onGift?: (gift: GivenGift) => void
    /** Called after messages may have been lost. The broadcast may have ended, or the user may have been muted. */
    onMissed?: () => void
    /** Called before the next login to the message line after a refused one. */
    onRefused?: () => Promise<unknown>
  } = {},
) {
  const talk = useRoomChat()
  const ranking = useRanking(record)
  const shelf = useRoomShelf(record)
  const { totalPeople: people, givNum: likes = 0, totalPopularity: heat } = record()
  const counts = reactive({ people, likes, heat })
  const isMe = (accountId: string) => accountId === liveAccount()?.accountId

  /** The latest viewer to join. */
  const tip = shallowReactive({ name: '', isMe: false })
  let hiding: ReturnType<typeof setTimeout> | undefined
  onScopeDispose(() => clearTimeout(hiding))

  const allHandlers: RoomEventHandlers = {
    ...handlers,
    talk: (comment) => talk.add({ ...comment, isOwn: isMe(comment.accountId) }),
    notice: (text) => talk.add({ name: '系统消息', text }),
    joined({ accountId, name }) {
      Object.assign(tip, { name, isMe: isMe(accountId) })
      clearTimeout(hiding)
      hiding = setTimeout(() => (tip.name = ''), tipDuration)
      handlers.joined?.({ accountId, name })
    },
    giftPushMsg: (gift) => showGift(gift, true),
    productRankGift: ranking.update,
    popularity: (heat) => void (counts.heat = heat ?? counts.heat),
    livingGiveCount(news) {
      counts.people = news?.totalPeople ?? counts.people
      if (news) handlers.livingGiveCount?.(news)
    },
    // The end of a presentation does not say which one. The next one may have begun already.
    ztSystem: (goods) =>
      goods?.id ? shelf.present(goods as ExplainedGoods) : void spread(shelf.loadExplained),
  }

  const isReported = createOwnGiftFilter()
  function showGift(gift: GivenGift, isFromServer = false) {
    const { userId, userID: accountId = userId, userName: name, userIco: avatar } = gift
    const isOwn = isMe(accountId)
    if (isOwn && isReported(gift, isFromServer)) return
    talk.add({ accountId, name, avatar, text: '', gift, isOwn })
    onGift?.(gift)
  }

  /** Whether the message line has refused the user since it was last open. */
  const isRefused = ref(false)
  const line = useLine<RoomMessage>(
    () => {
      const { imGroupId: group, userSig: key } = record()
      const me = liveAccount()
      if (!group || !key || !me) return undefined
      return { line: group, userId: me.accountId, key, SDKAppID: appConfig.SDKAppID }
    },
    {
      onMessage: (message) => readMessage(message, record().ownerId, allHandlers),
      onState(state) {
        if (state === 'refused') isRefused.value = true
        if (state === 'open') isRefused.value = false
      },
      onMissed() {
        talk.add({ name: '系统消息', text: '网络中断期间的部分消息未能显示' })
        // After a failure of the message line, all viewers reconnect at the same time.
        void spread(() => {
          void ranking.load()
          void shelf.loadExplained()
          onMissed?.()
        })
      },
    },
  )

  let isClosed = false
  onScopeDispose(() => (isClosed = true))
  /** Sends requests that all viewers of the room would otherwise send at the same moment. */
  async function spread(request: () => unknown) {
    await randomDelay()
    if (!isClosed) request()
  }

  usePolling(
    () => isRefused.value,
    async () => {
      if (line.state !== 'refused') return
      await onRefused?.()
      line.login()
    },
    { spread: true },
  )

  const sendMessage = useOnce((data: ChatText, idempotencyKey) =>
    line.say({ businessID: 'normalBarrage', data }, idempotencyKey),
  )

  return {
    talk,
    ranking,
    shelf,
    counts,
    tip,
    line,
    /** Shows a gift that the viewer has given on this phone. */
    showGift: (gift: GivenGift) => showGift(gift),
    /** Sends a chat message. Resolves to whether it was sent. */
    async say(words: string) {
      const me = roomProfile()
      if (!me) return false
      const text = words.trim()
      const extInfo = { userId: me.id, nickName: me.name, avatarUrl: me.avatar }
      const reply = await sendMessage({ message: text, extInfo })
      if (!reply?.success) {
        void toast(reply?.message || '网络不稳定，请重新发送')
        return false
      }
      talk.add({ accountId: me.id, name: me.name, avatar: me.avatar, text, isOwn: true })
      talk.follow()
      return true
    },
  }
}
