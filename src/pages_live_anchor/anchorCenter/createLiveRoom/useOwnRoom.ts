import { computed, reactive } from 'vue'
import { toast, usePage } from '@/kit'
import { isKnownByName } from '@/common/anchorCentre'
import { useApi } from '@/common/api/endpoint'
import { anchorRoomsApi } from '@/common/api/anchorRooms'
import { createBackoff } from '@/common/backoff'
import { dataOf } from '@/common/reply'
import { currentStates, isCurrent, roomStates, stateOf, type LiveRoomStatus } from '@/common/roomStates'
import { useApp } from '@/common/services'
import { liveAccount } from '@/common/signIn/liveAccount'
import { defaultRoomPicture } from '@/components/live/defaultRoomPicture'
import { useRecord } from '@/components/useRecord'

export type OwnRoom = ReturnType<typeof useOwnRoom>

/** The texts and pictures of a room, before and after its creation. */
export interface RoomWords {
  name: string
  description: string
  coverUrl: string
  bgUrl: string
  shareUrl: string
}

/** The requests that change a room, with the resulting state. */
const changes = {
  pauseRoom: roomStates.interrupted,
  finishRoom: roomStates.ended,
  cancelNotice: roomStates.cancelled,
} as const
export type RoomChange = keyof typeof changes

/** The anchor's current room, either in preparation or left running. There is one at most. */
export function useOwnRoom() {
  const app = useApp()
  const api = useApi(anchorRoomsApi)
  const page = usePage()
  const words = reactive<RoomWords>({ name: '', description: '', coverUrl: '', bgUrl: '', shareUrl: '' })

  const current = useRecord(async () => {
    const reply = await api.listCurrentRooms({
      pageNo: 1,
      pageSize: 10,
      isApp: true,
      createdTime: '',
      statusList: currentStates,
    })
    if (!reply?.success) return reply
    const room = reply.data?.find((each) => isCurrent(stateOf(each)))
    const { accountName = '', accountAvatar = '' } = liveAccount() ?? {}
    const {
      name = '',
      description,
      coverUrl,
      bgUrl,
      shareUrl,
    } = room ?? {
      name: `${accountName}的直播间`,
      description: '',
      coverUrl: accountAvatar || defaultRoomPicture,
      bgUrl: defaultRoomPicture,
      shareUrl: accountAvatar || defaultRoomPicture,
    }
    // Keep texts that the anchor has entered for a new room.
    if (room || !words.name) Object.assign(words, { name, description, coverUrl, bgUrl, shareUrl })
    // Wrapped in an object, to distinguish "no room" from "not loaded".
    return { ...reply, data: { room } }
  })

  const room = computed(() => current.data?.room)

  let isVerified = false
  /**
   * Whether the anchor's real name is known. Links can open the page without the check on the pages that lead here.
   */
  const verify = async () => (isVerified ||= await isKnownByName(app, 'anchor'))

  /** Set once the server has created a room, which its list may not contain yet. */
  let isCreated = false
  /** Resolves to whether there is a room now: it may exist even if the response was lost. */
  async function create(estimateTime: string) {
    if (!(await verify())) return false
    const send = () =>
      estimateTime
        ? api.announceRoom({ ...words, estimateTime })
        : api.createRoom({ ...words, estimateTime: '' })
    const reply = isCreated ? undefined : await send()
    // Without data, the server has not created a room that starts at once.
    isCreated ||= reply?.success === true && Boolean(estimateTime || reply.data)
    const mayExist = isCreated || !reply
    await current.load()
    const pause = createBackoff()
    for (let tries = 0; mayExist && !room.value && !current.failed && tries < 4; tries++) {
      await pause()
      await current.load()
    }
    if (room.value) return true
    if (isCreated) void toast('直播间正在创建，请稍后再试')
    else if (reply?.success) void toast('直播间创建失败，请重试')
    return false
  }
  const save = () => room.value && api.updateRoom({ ...words, no: room.value.no })
  return reactive({
    words,
    /** Changes texts and saves them at once, for viewers waiting for an announced or paused room. */
    write(update: Partial<RoomWords>) {
      Object.assign(words, update)
      void save()
    },
    current,
    room,
    verify,
    create,
    save,
    /** Resolves to the room's new state, or to undefined without a response. */
    async change(how: RoomChange) {
      const reply = await api[how]({ no: room.value?.no ?? '' })
      if (reply?.success) return changes[how]
      const status = await state()
      if (!reply) {
        // The server may have made the change although its response was lost.
        const isChanged = status !== undefined && (status === changes[how] || !isCurrent(status))
        return isChanged ? status : undefined
      }
      if (page.place !== 'leaving') void toast(reply.message)
      return status ?? room.value?.status
    },
    state,
  })

  async function state(): Promise<LiveRoomStatus | undefined> {
    const { no = '', ownerId = '' } = room.value ?? {}
    const now = await dataOf(api.refreshRoom({ no, followAccountId: ownerId }))
    // The address for the stream expires.
    if (room.value && now?.pushUrl?.rtmp) room.value.pushUrl = now.pushUrl
    return now?.status
  }
}
