/*
 * Signs users in to their live accounts and lets them read and edit those accounts. The login
 * route trades the token in the form for a live access token, while the other routes run
 * `liveSignedIn` first and act for the user behind it. Account replies are shaped by `info`, which
 * decides the fields that a client receives.
 */
import type { LiveAccountInfo } from '../../src/common/signIn/user'
import { count, id, oneOf, phone, unused } from '../accepts'
import type { LiveAccount } from '../records/liveAccounts'
import { form, liveAccountOf, liveSignedIn, ownAccount, ok, portal, refuse } from '../servers'

const info = ({ id, name, avatar, type, phone }: LiveAccount): LiveAccountInfo => ({
  accountId: id,
  accountName: name,
  accountAvatar: avatar,
  accountType: type,
  source: 1,
  phone,
})

portal.post('/portal/accountLogin/vrelTokenLogin', (c) => {
  const { token } = form(c)
  const { users, liveSignIns, liveAccounts } = c.var.world
  const user = users.byToken(`Bearer ${token}`)
  if (!user) return refuse(c, '登录已失效，请重新登录', 1011004)
  return ok(c, {
    accessToken: liveSignIns.issue(user),
    userId: `P${user.userId}`,
    kelvoUserId: `K${user.userId}`,
    phone: user.phone,
    accountInfo: info(liveAccounts.of(user)),
  })
})

const userFields = unused({ id, userId: id, kelvoUserId: id, phone })
portal.post('/portal/accountInfo/getAccountByUser', liveSignedIn, userFields, (c) =>
  ok(c, info(liveAccountOf(c))),
)

portal.post('/portal/accountInfo/getAccountById', liveSignedIn, (c) => {
  const found = c.var.world.liveAccounts.byId(form(c).id)
  if (!found) return refuse(c, '账号不存在')
  // The phone number is private.
  const { phone, ...others } = info(found)
  // The phone number is put back only when the id leads to the very record of the signed-in user.
  return ok(c, found === liveAccountOf(c) ? { ...others, phone } : others)
})

const profileFields = unused({ accountType: oneOf(0, 1), source: count })
portal.post('/portal/accountInfo/editAccount', liveSignedIn, ownAccount('accountId'), profileFields, (c) => {
  const { accountName, accountAvatar } = form(c)
  const account = liveAccountOf(c)
  // A missing name means no change and passes, but a blank one is refused.
  if (accountName !== undefined && !accountName.trim()) return refuse(c, '昵称不可为空')
  // Names are stored trimmed, so ' Ann ' becomes 'Ann'. A field left out of the form keeps its old
  // value.
  account.name = accountName?.trim() ?? account.name
  account.avatar = accountAvatar ?? account.avatar
  return ok(c, info(account))
})

portal.get('/portal/anchor/record', liveSignedIn, ownAccount('accountId'), (c) => ok(c, c.var.user.anchor))
