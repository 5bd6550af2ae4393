import { addressOf, hideLoading, showLoading, toast } from '@/kit'
import { openAnchorCentre } from '@/common/anchorCentre'
import { isSignedIn } from '@/common/navigation'
import { noResponseTexts } from '@/common/reply'
import { shopStates } from '@/common/reviews'
import { useApp } from '@/common/services'
import { useRightsHotline } from '@/components/calling/useRightsHotline'
import { useSubmit } from '@/components/useSubmit'
import type { Account } from './useAccount'
import type { Service } from './useOfficeItems'

/** Guests sign in first and come back to the tab. */
export const backToMine = { type: 'reLaunch', url: '/pages/index' } as const

/** Opens the entries of the service menu: most are pages, some do more. */
export function useServiceMenu(account: Account) {
  const app = useApp()
  const { routerJump, requireLogin } = app.$common

  const special: Record<string, (service: Service) => unknown> = {
    shangjiaruzhu: signedIn(openShop),
    zhubozhongxin: signedIn(() => openAnchorCentre(app)),
    wodexiaoshou: signedIn(openContent),
    wodiquanbao: signedIn(openContent),
    zaixiankehu: signedIn(openContent),
    yonghuxiangqing: signedIn(({ content }) =>
      routerJump(addressOf(content, { phone: account.user?.phone })),
    ),
    fenxiangyaoqing: signedIn(() =>
      routerJump(addressOf('/pages_user/my/h5Share', { id: account.user?.userId })),
    ),
    xiaofeiweiquan: useRightsHotline(),
  }

  function signedIn(open: (service: Service) => unknown) {
    return (service: Service) => (isSignedIn() ? open(service) : requireLogin({ returnTo: backToMine }))
  }

  function openContent({ content }: Service) {
    routerJump(content)
  }

  /** The workbench of a running shop, or the next step on the way to one. */
  async function openShop() {
    showLoading()
    await account.known
    hideLoading()
    const { shop, hasBankCard } = account
    if (shop === undefined) return toast(noResponseTexts.others)
    const { businessCheckState: state } = shop ?? {}
    // A closed one has still its money, and orders to be sent.
    if (state === shopStates.open || state === shopStates.stopped)
      return routerJump('/pages_shop/myShop/index')
    if (shop?.status === 0) return toast('店铺已禁用')
    if (hasBankCard === undefined) return toast(noResponseTexts.others)
    routerJump(hasBankCard ? '/pages_shop/settled/baseInfo' : '/pages_shop/settled/bindCard')
  }

  return useSubmit(async (service: Service) => (special[String(service.key)] ?? openContent)(service))
}
