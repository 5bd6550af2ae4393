import { onScopeDispose, reactive } from 'vue'
import { useApi } from '@/common/api/endpoint'
import { anchorRoomsApi, type AnchorRoom } from '@/common/api/anchorRooms'
import { dataOf } from '@/common/reply'
import { currentUser } from '@/common/signIn/user'

/** Delay in ms before a failed request is retried. */
const retryDelay = 4000

/** Loads the message group of an anchor's room and the signature for it. Without both, no comments arrive. */
export function useRoomKeys({ no, imGroupId }: AnchorRoom) {
  const api = useApi(anchorRoomsApi)
  const keys = reactive({ imGroupId, userSig: undefined as string | undefined })
  let timer: ReturnType<typeof setTimeout> | undefined
  onScopeDispose(() => clearTimeout(timer))

  async function load() {
    clearTimeout(timer)
    const { nickname: userName = '', avatar: userPhoto = '' } = currentUser() ?? {}
    const [group, signature] = await Promise.all([
      keys.imGroupId ? undefined : dataOf(api.generateImGroup({ no })),
      dataOf(api.importToIm({ userName, userPhoto })),
    ])
    keys.imGroupId ??= group?.imGroupId
    keys.userSig = signature?.userSig
    if (!keys.imGroupId || !keys.userSig) timer = setTimeout(load, retryDelay)
  }
  void load()
  return { keys, renew: load }
}
