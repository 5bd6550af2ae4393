import { addressOf, readAddress } from '@/kit'
import { bindApi } from '../api/endpoint'
import { invitersApi } from '../api/inviters'
import type { Services } from '../services'
import { currentUser } from '../signIn/user'

/** The inviter is part of the query with which the home tab opens. */
export const invitationOf = (userId: string) => addressOf('/pages/home', { type: '1', uid: userId })

/** An alternative invitation link, which the mall's staff can configure. */
const pullNewPage = '/platforms/h5/pull_new/pull_new'
export const pullNewLinkOf = (userId: string) => addressOf(pullNewPage, { ids: userId })

/** Treats that link like any other invitation. */
export function followPullNewLink(address: string) {
  const { path, query } = readAddress(address)
  return path === pullNewPage ? invitationOf(query.ids ?? '') : address
}

/**
 * Binds the user to the inviter whose link opened the app, unless the user already has one. Resolves to the mall's
 * message, or to undefined without a response. An invitation applies to one user only, not to the next one on the same
 * phone.
 */
export async function acceptInvitation(services: Services) {
  const { type, uid } = services.$store.state.wxminidata
  const user = currentUser()
  if (type !== '1' || !uid || !user) return ''
  const api = bindApi(invitersApi, services)
  const relation = await api.queryInviterRelation({ user_id: user.userId })
  const reply =
    relation?.success === false
      ? await api.bindInviterRelation({ curr_userId: user.userId, relation_userId: Number(uid) })
      : relation && { message: '您已有邀请人' }
  if (reply) services.$store.wxminidatafun({})
  return reply?.message
}
