import { hideLoading, modal, showLoading } from '@/kit'
import { bindApi } from './api/endpoint'
import { liveAccountsApi } from './api/liveAccounts'
import { liveIdentityApi } from './api/liveIdentity'
import type { Services } from './services'

/** The state of the user's attestation, passed to the attestation page. */
export interface AttestationParams {
  /** 0 none, 1 in review, 2 approved, 3 refused. */
  verifyStatus: number
  /** 1: to become an anchor; 0: only to verify the identity. */
  anchorType: 0 | 1
  /** Why the attestation was refused. */
  verifyReason: string
  /** 1 an anchor or a future one, 2 a viewer. */
  userType: 1 | 2
}

/** Opens the anchor centre, or the attestation page for users who are not anchors yet. */
export async function openAnchorCentre(services: Services) {
  const { routerJump } = services.$common
  const api = bindApi(liveAccountsApi, services)
  showLoading('加载中...')
  const account = await api.getAccountByUser()
  hideLoading()
  if (!account?.success) return
  if (account.data?.accountType === 1) return void routerJump('/pages_live_anchor/anchorCenter/index')
  const reply = await api.getAnchorRecord()
  if (!reply?.success) return
  const { verifyStatus = 0, verifyReason = '' } = reply.data ?? {}
  if (verifyStatus === 2) return void routerJump('/pages_live_anchor/anchorCenter/index')
  const data: AttestationParams = { verifyStatus, anchorType: 1, verifyReason, userType: 1 }
  routerJump('/pages_live_app/liveAttestation', 'navigateTo', { data })
}

const lawful = {
  anchor: { aim: '创建直播', userType: 1 },
  viewer: { aim: '打赏礼物', userType: 2 },
} as const

/** Whether the live portal knows the user's real name. Otherwise the user is asked to verify it. */
export async function isKnownByName(services: Services, side: keyof typeof lawful) {
  const reply = await bindApi(liveIdentityApi, services).getRealName()
  if (!reply?.success) return false
  if (Number(reply.code) !== 200 || reply.data) return true
  const { aim, userType } = lawful[side]
  const content = `根据相关法规要求，需完善实名认证之后才能${aim}`
  if (!(await modal(services.page, { title: '温馨提示', content, confirmText: '去完善' }))) return false
  const data: AttestationParams = { verifyStatus: 0, anchorType: 0, verifyReason: '', userType }
  services.$common.routerJump('/pages_live_app/liveAttestation', 'navigateTo', { data })
  return false
}

/** Opens a page for anchors whose real name is known. */
export async function openIfKnownByName(services: Services, page: string) {
  if (await isKnownByName(services, 'anchor')) services.$common.routerJump(page)
}
