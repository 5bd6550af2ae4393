import { day } from '../dates'
import { isOpen, type createShops, type Shop } from './catalogue/shops'
import type { createUsers } from './users'

/** A franchise store invites another shop, and earns a share of its sales once the shop has accepted. */
export interface StoreInvitation {
  id: string
  /** The inviting store. */
  storeId: string
  /** The invited shop. */
  shopId: string
  at: number
  answer?: 'bound' | 'declined'
  answeredAt: number
}

/** The registered owner of a shop. Shops without a seeded user get an owner derived from their id. */
export interface Registration {
  userId: string
  phone: string
}

export function createStoreInvitations(
  shops: ReturnType<typeof createShops>,
  users: ReturnType<typeof createUsers>,
) {
  const all: StoreInvitation[] = []
  let last = 4000

  const boundTo = (shopId: string) => all.find((each) => each.shopId === shopId && each.answer === 'bound')

  const records = {
    /** Newest first. */
    all,
    registrationOf: ({ id, ownerId = '' }: Shop): Registration =>
      users.byId(ownerId) ?? { userId: `1${id}`, phone: `13900000${id}` },
    /** Shops that can still be invited. */
    free: () => shops.all.filter((shop) => isOpen(shop) && !all.some(({ shopId }) => shopId === shop.id)),
    /** Returns the reason when the invitation is refused. */
    invite(storeId: string, shopId: string, at = Date.now()) {
      if (storeId === shopId) return '不能邀请自己的店铺'
      const bound = boundTo(shopId)
      if (bound) return bound.storeId === storeId ? '该店铺已与您绑定' : '该店铺已被其他加盟店绑定'
      if (all.some((each) => each.storeId === storeId && each.shopId === shopId && !each.answer))
        return '您已邀请过该店铺，请等待商家接受邀请'
      const invitation: StoreInvitation = { id: String(++last), storeId, shopId, at, answeredAt: 0 }
      all.unshift(invitation)
      return invitation
    },
    /** The shop accepts or declines, once. It can be bound to only one store. */
    answer(invitation: StoreInvitation, wanted: 'bound' | 'declined', at = Date.now()) {
      if (invitation.answer) return false
      const answer = boundTo(invitation.shopId) ? 'declined' : wanted
      Object.assign(invitation, { answer, answeredAt: at })
      return true
    },
    /** Whether a shop was bound to a store at a given time. */
    isBound: (storeId: string, shopId: string, at: number) => {
      const bound = boundTo(shopId)
      return bound !== undefined && bound.storeId === storeId && bound.answeredAt <= at
    },
  }

  /** The franchise store's invitations: shop, days ago, and answer. */
  for (const [shopId, ago, answer] of [
    ['507', 150, 'bound'],
    ['501', 120, 'bound'],
    ['530', 40, 'declined'],
    ['504', 35, 'bound'],
    ['519', 1, undefined],
  ] as const) {
    const at = Date.now() - ago * day
    const invitation = records.invite('502', shopId, at)
    if (typeof invitation === 'string') throw new Error(`${shopId}: ${invitation}`)
    if (answer) records.answer(invitation, answer, at + day / 2)
  }
  return records
}
