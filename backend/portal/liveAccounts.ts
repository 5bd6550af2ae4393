import { form, liveSignedIn, ok, portal, refuse } from '../servers'
import type { User } from '../records/users'

/** The live account that belongs to a user of the mall. */
const accountOf = ({ userId, nickname, avatar, phone, anchor }: User) => ({
  accountId: `L${userId}`,
  accountName: nickname,
  accountAvatar: avatar,
  accountType: anchor?.accountType ?? 0,
  phone,
})

portal.post('/portal/accountLogin/vrelTokenLogin', (c) => {
  const { token } = form(c)
  const user = c.var.world.users.byToken(`Bearer ${token}`)
  if (!user) return refuse(c, '登录已失效，请重新登录', 1011004)
  return ok(c, {
    accessToken: c.var.world.liveSignIns.issue(user),
    userId: `P${user.userId}`,
    kelvoUserId: `K${user.userId}`,
    phone: user.phone,
    accountInfo: accountOf(user),
  })
})

portal.post('/portal/accountInfo/getAccountByUser', liveSignedIn, (c) => ok(c, accountOf(c.var.user)))

portal.get('/portal/anchor/record', liveSignedIn, (c) => ok(c, c.var.user.anchor))
