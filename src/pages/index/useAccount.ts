import { shallowReactive } from 'vue'
import { onShow } from '@/kit'
import { corporateCardsApi } from '@/common/api/corporateCards'
import { useApi } from '@/common/api/endpoint'
import { mineApi, type OrderCounts } from '@/common/api/mine'
import { myShopApi, type MyShop } from '@/common/api/myShop'
import { vouchersApi } from '@/common/api/vouchers'
import { tryDecrypt } from '@/common/cipher'
import { responseOf } from '@/common/reply'
import { currentUser, type UserInfo } from '@/common/signIn/user'

const nothing = () => ({
  /** What is left of his pick-up vouchers, in fen; nothing until it is known. */
  vouchers: undefined as { lunvar: number; promotion: number } | undefined,
  orders: {} as OrderCounts,
  /** Not known yet, none, or his. */
  shop: undefined as MyShop | null | undefined,
  /** Not known yet, or whether there is one. */
  hasBankCard: undefined as boolean | undefined,
  /** Shop and bank card are known. */
  known: Promise.resolve<unknown>(undefined),
})

export type Account = ReturnType<typeof useAccount>

/** The person whom the tab shows, and what is his; asked for again each time the tab shows. */
export function useAccount() {
  const api = useApi({ ...mineApi, ...vouchersApi, ...myShopApi, ...corporateCardsApi })
  const account = shallowReactive({ user: undefined as UserInfo | undefined, load, ...nothing() })
  onShow(load)

  function load() {
    const user = currentUser()
    if (user?.userId !== account.user?.userId) Object.assign(account, nothing())
    account.user = user
    if (user) ask(user.userId)
  }

  /** What arrives after somebody else has signed in belongs to nobody here. */
  function ask(userId: string) {
    const isHis = () => account.user?.userId === userId

    async function askVouchers() {
      const reply = await api.queryVoucherBalance()
      if (!reply?.success || !isHis()) return
      const found = reply.data?.data
      if (!found && account.vouchers) return
      account.vouchers = {
        lunvar: Number(found?.pirnAvailableBalance) || 0,
        promotion: Number(found?.tobruAvailableBalance) || 0,
      }
    }
    async function askOrders() {
      const reply = await api.ymOrderCount()
      if (reply?.success && isHis()) account.orders = reply.data ?? {}
    }
    async function askShop() {
      const reply = await api.queryMyShop()
      if (reply?.success && isHis()) account.shop = reply.data || null
    }
    async function askBankCard() {
      const reply = await responseOf(api.bandingCardUser())
      if (!reply?.success || !isHis()) return
      account.hasBankCard = Boolean(tryDecrypt(reply.data)?.bankCardCode)
    }

    account.known = Promise.allSettled([askBankCard(), askShop()])
    void askVouchers()
    void askOrders()
  }

  return account
}
