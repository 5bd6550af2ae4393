import { onScopeDispose, reactive, ref } from 'vue'
import { toast, usePage } from '@/kit'
import { signInFirst } from '@/common/navigation'
import { isLoginExpired, type ApiEnvelope } from '@/common/reply'
import { useApp } from '@/common/services'
import { currentUser } from '@/common/signIn/user'
import { useSubmit } from '../useSubmit'

/**
 * The button with which a person collects something, or stops. `change` asks the server, and tells what is so after
 * a reply that agrees. Goods and shops have hooks of their own around this one.
 *
 *   <button @click="collect.toggle()">{{ collect.collected ? '已收藏' : '收藏' }}</button>
 *   <kelvo-toast v-if="collect.said" :type="collect.said" />
 */
export function useCollect(
  change: (userId: string, wanted: boolean) => Promise<{ reply: ApiEnvelope | undefined; now: boolean }>,
  signInText = signInFirst,
) {
  const { $common } = useApp()
  const page = usePage()
  /** Nothing until it is known. */
  const collected = ref<boolean>()
  const said = ref<'1' | '2'>()
  let hiding: ReturnType<typeof setTimeout> | undefined
  onScopeDispose(() => clearTimeout(hiding))

  const toggle = useSubmit(async () => {
    const user = currentUser()
    if (!user) {
      const returnTo = { type: 'navigateTo', url: page.address } as const
      return $common.requireLogin({ text: signInText, returnTo })
    }
    const { reply, now } = await change(user.userId, !collected.value)
    // Of a lost network the person has been told, and login opens by itself.
    if (!reply) return
    if (!reply.success) return toast(isLoginExpired(reply.code) ? signInText : reply.message || '失败')
    collected.value = now
    said.value = now ? '2' : '1'
    clearTimeout(hiding)
    hiding = setTimeout(() => (said.value = undefined), now ? 2800 : 2200)
  })

  return reactive({ collected, said, toggle })
}
