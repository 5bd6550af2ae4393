import { onScopeDispose, reactive, ref } from 'vue'
import { toast, usePage } from '@/kit'
import { signInFirst } from '@/common/signIn/loginNavigation'
import { isLoginExpired, noResponseText, type ApiEnvelope } from '@/common/reply'
import { useApp } from '@/common/services'
import { currentUser } from '@/common/signIn/user'
import { useSubmit } from '../useSubmit'

interface CollectOptions {
  /** Resolves to whether the user has collected the item, or to undefined without a response. */
  loadState: () => Promise<boolean | undefined>
  /** Requests a change. Resolves to the response and to the state after a successful one. */
  change: (userId: string, wanted: boolean) => Promise<{ reply: ApiEnvelope | undefined; now: boolean }>
  signInText?: string
}

/**
 * The state of a button that collects an item or removes it again. `useGoodsCollect` and `useShopCollect` are built on
 * it.
 *
 *     <button @click="collect.toggle()">{{ collect.collected ? '已收藏' : '收藏' }}</button>
 *     <kelvo-toast v-if="collect.notice" :type="collect.notice" />
 */
export function useCollect({ loadState, change, signInText = signInFirst }: CollectOptions) {
  const { $common } = useApp()
  const page = usePage()
  /** Undefined until it has loaded. */
  const collected = ref<boolean>()
  const notice = ref<'1' | '2'>()
  let hiding: ReturnType<typeof setTimeout> | undefined
  onScopeDispose(() => clearTimeout(hiding))

  /** Set when a response was lost. The state is unknown then, and a repeated request might undo the change. */
  let isUnsure = false
  const isKnown = () => !isUnsure && collected.value !== undefined
  async function refresh() {
    const now = await loadState()
    if (now === undefined) return
    collected.value = now
    isUnsure = false
  }

  function showNotice(now: boolean) {
    notice.value = now ? '2' : '1'
    clearTimeout(hiding)
    hiding = setTimeout(() => (notice.value = undefined), now ? 2800 : 2200)
  }

  const toggle = useSubmit(async () => {
    const user = currentUser()
    if (!user) {
      const returnTo = { type: 'navigateTo', url: page.address } as const
      return $common.requireLogin({ text: signInText, returnTo })
    }
    const wanted = !collected.value
    if (!isKnown()) await refresh()
    if (!isKnown()) return toast(noResponseText())
    if (collected.value === wanted) return showNotice(wanted)
    const { reply, now } = await change(user.userId, wanted)
    // Network errors have already been shown, and an expired login opens the login page by itself.
    if (!reply) {
      isUnsure = true
      return refresh()
    }
    if (!reply.success) return toast(isLoginExpired(reply.code) ? signInText : reply.message || '失败')
    collected.value = now
    showNotice(now)
  })

  return reactive({ collected, notice, toggle, refresh })
}
