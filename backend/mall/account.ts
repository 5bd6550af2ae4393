import { shopStates } from '../../src/common/reviews'
import { openPaths } from '../../src/common/api/openPaths'
import { unfinishedOf } from '../records/unfinished'
import type { User } from '../records/users'
import { form, mall, mall2, ok, once, refuse, signedIn, type Call } from '../servers'

/** Changes to a user's own account, including its deletion. */

mall.post('/api/omryuser/setPassword', signedIn, once, (c) => {
  const { user, world, cipher } = c.var
  const { code, phone = '', pwd = '' } = form(c)
  if (cipher.open(phone) !== user.phone) return refuse(c, '手机号与注册手机号不一致')
  const password = cipher.open(pwd)
  if (password.length < 6) return refuse(c, '密码至少 6 位')
  const complaint = world.smsCodes.complaint(user.phone, code)
  if (complaint) return refuse(c, complaint)
  world.smsCodes.spend(user.phone)
  world.users.setPassword(user, password, c.req.header('authorization'))
  return ok(c, null, '密码设置成功')
})

mall.post(openPaths.account.updateUserAttr, signedIn, (c) => {
  const { user } = c.var
  const { attr, id, avatar, attrValue = '' } = form(c)
  if (id !== user.userId) return refuse(c, '用户信息不匹配')
  if (attr === 'avatar' && avatar) {
    user.avatar = avatar
    return ok(c, null, '头像已更新')
  }
  if (attr !== 'nikeName') return refuse(c, '参数错误')
  if (!attrValue.trim()) return refuse(c, '昵称不可为空')
  if (attrValue.length > 12) return refuse(c, '昵称最多12个字')
  user.nickname = attrValue
  return ok(c, null, '昵称已更新')
})

function refusal(c: Call) {
  const [where, message] = unfinishedOf(c.var.world, c.var.user) ?? []
  return message && refuse(c, message, where)
}

mall2.post(openPaths.account.cancellationPreCheck, signedIn, (c) => refusal(c) || ok(c))

/** Users who have just verified the account's phone number. */
const proved = new WeakSet<User>()

mall2.post(openPaths.account.smsCodeCheck, signedIn, once, (c) => {
  const { user, world } = c.var
  const { password: code, phone } = form(c)
  if (phone !== user.phone) return refuse(c, '手机号与注册手机号不一致')
  const complaint = world.smsCodes.complaint(phone, code)
  if (complaint) return refuse(c, complaint)
  world.smsCodes.spend(phone)
  proved.add(user)
  return ok(c)
})

mall.post('/api/omryuser/logoutUser', signedIn, (c) => {
  const { user, world } = c.var
  if (!proved.has(user)) return refuse(c, '请先验证身份')
  const refused = refusal(c)
  if (refused) return refused
  const shop = world.shops.ofOwner(user.userId)
  if (shop) shop.state = shopStates.cancelled
  world.users.cancel(user)
  for (const server of [world.liveSignIns, world.promotionSignIns, world.mealSignIns]) server.endAllOf(user)
  return ok(c, null, '账号已注销')
})

mall.post('/api/managementAD', signedIn, (c) => {
  const { isClose } = form(c)
  if (isClose !== '0' && isClose !== '1') return refuse(c, '参数错误')
  c.var.user.adManagement = isClose
  return ok(c)
})
