import { computed, reactive } from 'vue'
import { useApi } from '@/common/api/endpoint'
import { anchorRoomsApi, type AnchorRoom } from '@/common/api/anchorRooms'
import { dataOf } from '@/common/reply'
import { liveAccount } from '@/common/signIn/liveAccount'
import { useRecord } from '@/components/useRecord'

export type OwnRoom = ReturnType<typeof useOwnRoom>

/** What an anchor says of his room, before it exists and afterwards. */
export interface RoomWords {
  name: string
  description: string
  coverUrl: string
  bgUrl: string
  shareUrl: string
}

/** The room that an anchor prepares, or has left running. He has one at most. */
export function useOwnRoom() {
  const api = useApi(anchorRoomsApi)
  const words = reactive<RoomWords>({ name: '', description: '', coverUrl: '', bgUrl: '', shareUrl: '' })

  const current = useRecord(async () => {
    const reply = await api.listRooms({ pageNo: 1, pageSize: 10, isApp: true, statusList: [0, 1, 2, 3] })
    if (!reply?.success) return reply
    const room = reply.data?.find(({ status }) => status <= 3)
    const { accountName = '', accountAvatar = '' } = liveAccount() ?? {}
    const { name, description, coverUrl, bgUrl, shareUrl } = room ?? {
      name: `${accountName}的直播间`,
      description: '',
      coverUrl: accountAvatar,
      bgUrl: '',
      shareUrl: accountAvatar,
    }
    Object.assign(words, { name, description, coverUrl, bgUrl, shareUrl })
    // Whoever has none is told apart from whoever does not know yet.
    return { ...reply, data: { room } }
  })

  const room = computed(() => current.data?.room)
  return reactive({
    words,
    write: (said: Partial<RoomWords>) => void Object.assign(words, said),
    current,
    room,
    /** Answers whether it exists now; the server says why not. */
    async create(estimateTime: string) {
      const reply = estimateTime
        ? await api.announceRoom({ ...words, estimateTime })
        : await api.createRoom({ ...words, estimateTime: '' })
      if (reply?.success) await current.load()
      return reply?.success === true
    },
    save: () => room.value && api.updateRoom({ ...words, no: room.value.no }),
    /** Each answers whether the server agrees. */
    change: async (how: 'pauseRoom' | 'finishRoom' | 'cancelNotice') =>
      (await api[how]({ no: room.value?.no ?? '' }))?.success === true,
    /** By what the line of the room knows him. */
    async signature(name: string, photo: string) {
      return (await dataOf(api.importToIm({ userName: name, userPhoto: photo })))?.userSig
    },
    async group({ no, imGroupId }: AnchorRoom) {
      return imGroupId ?? (await dataOf(api.generateImGroup({ no })))?.imGroupId
    },
  })
}
