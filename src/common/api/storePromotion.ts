import type { ListPage, PagingByNo } from '../reply'
import { json, post, postOnce } from './endpoint'

/** A franchise store invites shops, and earns by what they sell. */

export interface InvitableShop {
  id: string
  name?: string
  realName?: string
  ownerId?: string
  registerPhone?: string
  address?: string
}

/** What somebody knows of a shop: its registered phone, and perhaps more. */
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
  /** 1 the shop is bound; 0 and 2 it is not. */
  reviewStatus?: number
}

/** What a store has earned by invited shops, in fen. */
export interface PromotionWallet {
  availableBalance?: number
  totalAmount?: number
  /** Still kept by the mall. */
  notWithdrawAmount?: number
  /** On its way to the bank. */
  freezeBalance?: number
}

export interface PromotionWithdrawal {
  id: string
  /** In fen. */
  withdrawMoney: number
  createdTime?: string
  /** 0 in review, 1 paid, 2 failed. */
  status?: number
  /** Why it has failed. */
  withdrawRemark?: string
}

export const storePromotionApi = {
  findShop: post<InvitableShop | null, ShopSearch>('/api/shop/promote/getShop', json),
  inviteShop: post<null, { shopId: string }>('/api/shop/promote/invitation', { ...json, loading: true }),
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
