import { addressOf, readAddress } from '@/kit'
import { bindApi } from '../api/endpoint'
import { invitersApi } from '../api/inviters'
import type { Services } from '../services'
import { currentUser } from '../signIn/user'

/** The home tab remembers who has invited by the query with which it opens. */
export const invitationOf = (userId: string) => addressOf('/pages/home', { type: '1', uid: userId })

/** Where the mall's office wants friends to be invited by a link of its own. */
const pullNewPage = '/platforms/h5/pull_new/pull_new'
export const pullNewLinkOf = (userId: string) => addressOf(pullNewPage, { ids: userId })

/** Whoever follows that link is invited as by any other. */
export function followPullNewLink(address: string) {
  const { path, query } = readAddress(address)
  return path === pullNewPage ? invitationOf(query.ids ?? '') : address
}

/**
 * Binds the user to the person whose invitation opened the app, unless someone else has brought him here. Gives what
 * the mall says to it. An invitation is for one: who uses the phone after him has not been invited.
 */
export async function acceptInvitation(services: Services) {
  const { type, uid } = services.$store.state.wxminidata
  const user = currentUser()
  if (type !== '1' || !uid || !user) return undefined
  const api = bindApi(invitersApi, services)
  const known = await api.queryInviterRelation({ user_id: user.userId })
  const reply =
    known?.success === false
      ? await api.bindInviterRelation({ curr_userId: user.userId, relation_userId: Number(uid) })
      : known && { message: '您已有邀请人' }
  if (reply) services.$store.wxminidatafun({})
  return reply?.message
}
