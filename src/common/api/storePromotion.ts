import type { ListPage, PagingByNo } from '../reply'
import { json, post, postOnce } from './endpoint'

/** A franchise store invites shops and earns a commission on their sales. */

export interface InvitableShop {
  id: string
  name?: string
  realName?: string
  ownerId?: string
  registerPhone?: string
  address?: string
}

/** Known details of a shop. The registered phone is required, the others are optional. */
export interface ShopSearch {
  shopId?: string
  shopName?: string
  realName?: string
  userId?: string
  registerPhone?: string
}

export interface ShopInvitation {
  id: string
  shopId?: string
  shopName?: string
  contactPhone?: string
  address?: string
  /** 1 when the shop is bound, 0 and 2 when it is not. */
  reviewStatus?: number
}

/** A store's earnings from invited shops, in fen. */
export interface PromotionWallet {
  availableBalance?: number
  totalAmount?: number
  /** Still held by the mall. */
  notWithdrawAmount?: number
  /** Being transferred to the bank. */
  freezeBalance?: number
}

export interface PromotionWithdrawal {
  id: string
  /** In fen. */
  withdrawMoney: number
  createdTime?: string
  /** 0 in review, 1 paid, 2 failed. */
  status?: number
  /** Reason for a failure. */
  withdrawRemark?: string
}

export const storePromotionApi = {
  findShop: post<InvitableShop | null, ShopSearch>('/api/shop/promote/getShop', json),
  inviteShop: post<null, { shopId: string }>('/api/shop/promote/invitation', { ...json, showLoading: true }),
  listInvitations: post<ListPage<ShopInvitation>, PagingByNo & { status?: number }>(
    '/api/shop/promote/pageInvitation',
    json,
  ),
  queryPromotionWallet: post<PromotionWallet, object>('/api/wallet/invitation/getOmryScoreWallet', json),
  listPromotionWithdrawals: post<ListPage<PromotionWithdrawal>, PagingByNo>(
    '/api/wallet/promote/pageWithdraw',
    json,
  ),
  withdrawPromotion: postOnce<null, { money: number }>('/api/wallet/promote/withdraw', json),
}
