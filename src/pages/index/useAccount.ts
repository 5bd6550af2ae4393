import { shallowReactive } from 'vue'
import { onShow } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import { mineApi, type OrderCounts } from '@/common/api/mine'
import { myShopApi, type MyShop } from '@/common/api/myShop'
import { vouchersApi } from '@/common/api/vouchers'
import { currentUser, type UserInfo } from '@/common/signIn/user'

const emptyAccount = () => ({
  /** Balances of pick-up vouchers in fen, undefined until loaded. */
  vouchers: undefined as { lunvar: number; promotion: number } | undefined,
  orders: {} as OrderCounts,
  /** Undefined until loaded, null without a shop. */
  shop: undefined as MyShop | null | undefined,
  /** Settles when the request for the shop has ended. */
  shopLoaded: Promise.resolve<unknown>(undefined),
})

export type Account = ReturnType<typeof useAccount>

/** The signed-in user with vouchers, orders and shop. Reloads each time the tab is shown. */
export function useAccount() {
  const api = useApi({ ...mineApi, ...vouchersApi, ...myShopApi })
  const account = shallowReactive({
    user: undefined as UserInfo | undefined,
    load,
    loadShop,
    ...emptyAccount(),
  })
  onShow(load)

  function load() {
    const user = currentUser()
    if (user?.userId !== account.user?.userId) Object.assign(account, emptyAccount())
    account.user = user
    if (user) loadFor(user.userId)
  }

  async function loadShop() {
    const { user } = account
    const reply = await api.queryMyShop()
    if (reply?.success && account.user?.userId === user?.userId) account.shop = reply.data || null
    return reply
  }

  /** Ignores responses that arrive after another user has signed in. */
  function loadFor(userId: string) {
    const isCurrent = () => account.user?.userId === userId

    async function loadVouchers() {
      const reply = await api.queryVoucherBalance()
      if (!reply?.success || !isCurrent()) return
      const found = reply.data
      if (!found && account.vouchers) return
      account.vouchers = {
        lunvar: Number(found?.pirnAvailableBalance) || 0,
        promotion: Number(found?.tobruAvailableBalance) || 0,
      }
    }
    async function loadOrders() {
      const reply = await api.ymOrderCount()
      if (reply?.success && isCurrent()) account.orders = reply.data ?? {}
    }

    account.shopLoaded = loadShop()
    void loadVouchers()
    void loadOrders()
  }

  return account
}
