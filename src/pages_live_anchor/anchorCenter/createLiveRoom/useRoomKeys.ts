import { reactive } from 'vue'
import { useApi } from '@/common/api/endpoint'
import { anchorRoomsApi, type AnchorRoom } from '@/common/api/anchorRooms'
import { dataOf } from '@/common/reply'
import { currentUser } from '@/common/signIn/user'
import { usePolling } from '@/components/usePolling'

/** Loads the message group of an anchor's room and the signature for it. Without both, no comments arrive. */
export function useRoomKeys({ no, imGroupId }: AnchorRoom) {
  const api = useApi(anchorRoomsApi)
  const keys = reactive({ imGroupId, userSig: undefined as string | undefined })

  async function load() {
    const { nickname: userName = '', avatar: userPhoto = '' } = currentUser() ?? {}
    const [group, signature] = await Promise.all([
      keys.imGroupId ? undefined : dataOf(api.generateImGroup({ no })),
      dataOf(api.importToIm({ userName, userPhoto })),
    ])
    keys.imGroupId ||= group?.imGroupId
    keys.userSig = signature?.userSig
  }
  usePolling(() => !keys.imGroupId || !keys.userSig, load)
  return { keys, renew: load }
}
