/*
 * Signs mall users in to the live portal and returns their live account. The login issues the
 * portal's own token, and the other two requests find the user by it.
 */
import { form, ok, portal, refuse, type Call } from '../servers'
import type { User } from '../records/users'

/** The live account that belongs to a user of the mall. */
const accountOf = ({ userId, nickname, avatar, phone, anchor }: User) => ({
  accountId: `L${userId}`,
  accountName: nickname,
  accountAvatar: avatar,
  accountType: anchor?.accountType ?? 0,
  phone,
})

/** Who calls, by the portal's own token. */
export const liveUser = (c: Call) =>
  c.var.world.liveSignIns.userOf(c.req.header('authorization')?.replace('Bearer ', ''))

portal.post('/portal/accountLogin/vrelTokenLogin', (c) => {
  const { token } = form(c)
  // The form carries the bare token, while the lookup expects it with the prefix.
  const user = c.var.world.users.byToken(`Bearer ${token}`)
  if (!user) return refuse(c, '登录已失效，请重新登录', 1011004)
  // One user has a different id in each role: user 1001 is P1001, K1001 and, as an account, L1001.
  return ok(c, {
    accessToken: c.var.world.liveSignIns.issue(user),
    userId: `P${user.userId}`,
    kelvoUserId: `K${user.userId}`,
    phone: user.phone,
    accountInfo: accountOf(user),
  })
})

portal.post('/portal/accountInfo/getAccountByUser', (c) => {
  const user = liveUser(c)
  return user ? ok(c, accountOf(user)) : refuse(c, '登录已失效，请重新登录', 1011004)
})

portal.get('/portal/anchor/record', (c) => {
  const user = liveUser(c)
  // A user without an anchor record still gets a successful answer.
  return user ? ok(c, user.anchor) : refuse(c, '登录已失效，请重新登录', 1011004)
})
