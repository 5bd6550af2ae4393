import { hideLoading, showLoading } from '@/kit'
import { corporateCardsApi } from '@/common/api/corporateCards'
import { bindApi } from '@/common/api/endpoint'
import { tryDecrypt } from '@/common/cipher'
import type { Services } from '@/common/services'
import { offerToCreate } from '../states/offerToCreate'

/**
 * Opens the application for a shop. It starts with the bank account that the shop is paid to, unless the user has
 * bound one already.
 */
export async function openShopApplication(
  services: Services,
  method: 'navigateTo' | 'redirectTo' = 'navigateTo',
) {
  showLoading()
  const reply = await bindApi(corporateCardsApi, services).bandingCardUser().finally(hideLoading)
  if (!reply.success && !(await offerToCreate(services.page, reply, '绑定银行卡'))) return
  const isBound = reply.success && tryDecrypt(reply.data)?.bankCardCode
  services.$common.routerJump(`/pages_shop/settled/${isBound ? 'baseInfo' : 'bindCard'}`, method)
}
