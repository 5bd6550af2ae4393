/*
 * Looks up and binds the user who invited the signed-in user. A client can preview a candidate
 * first, but binding repeats its own checks and does not rely on the preview. Each user stores
 * just the id of the inviter, so the invitations form chains that are followed upwards through the
 * users.
 */
import { maskedPhone } from '../../src/common/texts/text'
import { openPaths } from '../../src/common/api/openPaths'
import type { User } from '../records/users'
import { form, mall, ok, ownUser, refuse, signedIn } from '../servers'

/** A user's inviter. The binding is permanent. */

const shown = ({ userId, nickname, avatar, phone }: User) => ({ userId, nickname, avatar, phone })

/** Refused when the user has no inviter. */
mall.post(openPaths.inviters.queryInviterRelation, signedIn, ownUser('user_id'), (c) => {
  const inviter = c.var.world.users.byId(c.var.user.inviterId ?? '')
  return inviter ? ok(c, c.var.cipher.seal(shown(inviter))) : refuse(c, '暂未绑定邀请人')
})

mall.post(openPaths.inviters.queryInviterCandidate, signedIn, (c) => {
  const { userId = '' } = form(c)
  const { users } = c.var.world
  // The match may be by phone number as well as by id. A caller who typed the full number gets it
  // back unmasked, since it reveals nothing new.
  const found = users.named(userId)
  if (!found) return refuse(c, '未查询到该用户')
  if (found === c.var.user) return refuse(c, '不能绑定自己')
  // Ids are sequential, so phone numbers must not be revealed to callers who try them all.
  const phone = found.phone === userId ? userId : maskedPhone(found.phone)
  return ok(c, { ...shown(found), phone })
})

mall.post(openPaths.inviters.bindInviterRelation, signedIn, (c) => {
  const { curr_userId, relation_userId } = form(c)
  const { user, world } = c.var
  const inviter = world.users.byId(String(relation_userId))
  if (String(curr_userId) !== user.userId) return refuse(c, '登录账号不一致')
  if (!inviter || inviter === user) return refuse(c, '邀请人不存在')
  // Refuses only if the stored inviter can still be found.
  if (world.users.byId(user.inviterId ?? '')) return refuse(c, '您已绑定邀请人')
  // Climbs from the new inviter to the top of the chain to keep it free of circles. If A invited B
  // and B invited C, then A choosing C leads through C and B back to A and is refused. Without
  // this check the loop itself could run forever on a later call.
  for (let above: User | undefined = inviter; above; above = world.users.byId(above.inviterId ?? ''))
    if (above === user) return refuse(c, '不能绑定自己邀请来的用户')
  user.inviterId = inviter.userId
  user.invitedAt = Date.now()
  return ok(c, null, '绑定成功')
})
