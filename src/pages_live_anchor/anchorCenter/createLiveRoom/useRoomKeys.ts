import { onScopeDispose, reactive } from 'vue'
import { useApi } from '@/common/api/endpoint'
import { anchorRoomsApi, type AnchorRoom } from '@/common/api/anchorRooms'
import { dataOf } from '@/common/reply'
import { currentUser } from '@/common/signIn/user'

/** After which what did not come is asked for again, in ms. */
const pause = 4000

/** What opens the line of an anchor's room: its group, and his signature. Without both he would read nobody's words. */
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
    if (!keys.imGroupId || !keys.userSig) timer = setTimeout(load, pause)
  }
  void load()
  return { keys, renew: load }
}
