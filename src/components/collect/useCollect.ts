import { onScopeDispose, reactive, ref } from 'vue'
import { toast, usePage } from '@/kit'
import { signInFirst } from '@/common/navigation'
import { isLoginExpired, noResponseText, type ApiEnvelope } from '@/common/reply'
import { useApp } from '@/common/services'
import { currentUser } from '@/common/signIn/user'
import { useSubmit } from '../useSubmit'

interface Collecting {
  /** Resolves to whether the user has collected the item, or to undefined without a response. */
  ask: () => Promise<boolean | undefined>
  /** Requests a change. Resolves to the response and to the state after a successful one. */
  change: (userId: string, wanted: boolean) => Promise<{ reply: ApiEnvelope | undefined; now: boolean }>
  signInText?: string
}

/**
 * The state of a button that collects an item or removes it again. `useGoodsCollect` and `useShopCollect` are built on
 * it.
 *
 *     <button @click="collect.toggle()">{{ collect.collected ? '已收藏' : '收藏' }}</button>
 *     <kelvo-toast v-if="collect.said" :type="collect.said" />
 */
export function useCollect({ ask, change, signInText = signInFirst }: Collecting) {
  const { $common } = useApp()
  const page = usePage()
  /** Undefined until it has loaded. */
  const collected = ref<boolean>()
  const said = ref<'1' | '2'>()
  let hiding: ReturnType<typeof setTimeout> | undefined
  onScopeDispose(() => clearTimeout(hiding))

  /** Set when a response was lost. The state is unknown then, and a repeated request might undo the change. */
  let isUnsure = false
  const isKnown = () => !isUnsure && collected.value !== undefined
  async function renew() {
    const now = await ask()
    if (now === undefined) return
    collected.value = now
    isUnsure = false
  }

  function say(now: boolean) {
    said.value = now ? '2' : '1'
    clearTimeout(hiding)
    hiding = setTimeout(() => (said.value = undefined), now ? 2800 : 2200)
  }

  const toggle = useSubmit(async () => {
    const user = currentUser()
    if (!user) {
      const returnTo = { type: 'navigateTo', url: page.address } as const
      return $common.requireLogin({ text: signInText, returnTo })
    }
    const wanted = !collected.value
    if (!isKnown()) await renew()
    if (!isKnown()) return toast(noResponseText())
    if (collected.value === wanted) return say(wanted)
    const { reply, now } = await change(user.userId, wanted)
    // Network errors have already been shown, and an expired login opens the login page by itself.
    if (!reply) {
      isUnsure = true
      return renew()
    }
    if (!reply.success) return toast(isLoginExpired(reply.code) ? signInText : reply.message || '失败')
    collected.value = now
    say(now)
  })

  return reactive({ collected, said, toggle, renew })
}
