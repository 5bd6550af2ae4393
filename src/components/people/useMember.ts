import { watch } from 'vue'
import { onLoad } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import { membersApi, type AgentMember } from '@/common/api/members'
import { isSignedIn, currentUser } from '@/common/signIn/user'
import { signInFirst } from '@/common/signIn/loginNavigation'
import { useRecord } from '../useRecord'

/**
 * Loads the signed-in user's membership in the agent programme. The callback runs once it has loaded, for requests that
 * depend on it:
 *
 *   const member = useMember(({ id }) => void fans.reload())
 *   <record-state v-if="!member.data" :record="member" />
 */
export function useMember(
  onLoaded: (member: AgentMember) => unknown,
  /** The promotion market has its own membership data. */
  programme: Pick<typeof membersApi, 'proxyWithoutLogin'> = membersApi,
) {
  const api = useApi(programme)
  const member = useRecord<AgentMember>(async () => {
    const user = currentUser()
    // The programme identifies members by their phone number only.
    if (!user || !isSignedIn()) return { code: 1011004, success: false, message: signInFirst }
    return api.proxyWithoutLogin({ phone: user.phone })
  })
  onLoad(() => member.load())
  watch(
    () => member.data,
    (found) => found && onLoaded(found),
  )
  return member
}
