import { openPaths } from '../../src/common/api/openPaths'
import { id, oneOf, optional, text, unused } from '../accepts'
import type { User } from '../records/users'
import { type Call, form, json, mall, ok, once, refuse } from '../servers'

/** Sign-ins without a password: by SMS, WeChat, Apple, or the phone's own number. */

const letIn = (c: Call, user: User) =>
  ok(c, c.var.world.users.info(user, c.var.world.users.signIn(user)), '登录成功')

/** Finds the owner of a verified number, and registers new users. */
const ownerOf = ({ var: { world } }: Call, phone: string) =>
  world.users.byPhone(phone) ?? world.users.register(phone, '')

function codeComplaint({ var: { world } }: Call, phone: string | undefined, code: string | undefined) {
  if (!/^1[2-9]\d{9}$/.test(phone ?? '')) return '手机号不正确'
  return world.smsCodes.complaint(phone!, code)
}

/** With a new WeChat account, the request also links it to the phone number's owner. */
mall.post('/api/common/smsLogin', unused({ type: optional(oneOf(1)) }), once, (c) => {
  const { phone = '', password: code, openId, nickname, avatar } = form(c)
  const { users, smsCodes } = c.var.world
  const complaint = codeComplaint(c, phone, code)
  if (complaint) return refuse(c, complaint)
  const isNew = !users.byPhone(phone)
  const user = ownerOf(c, phone)
  if (openId && user.weChat && user.weChat !== openId) return refuse(c, '该手机号已绑定其他微信号')
  smsCodes.spend(phone)
  if (openId) user.weChat = openId
  if (openId && isNew)
    Object.assign(user, { nickname: nickname || user.nickname, avatar: avatar || user.avatar })
  return letIn(c, user)
})

mall.post('/api/common/thirdPartyLogin', unused({ nickname: text, avatar: text }), (c) => {
  const { openId, type } = form(c)
  if (!openId || type !== '1') return refuse(c, '微信授权失败，请重试')
  const user = c.var.world.users.all.find(({ weChat }) => weChat === openId)
  return user ? letIn(c, user) : refuse(c, '首次使用微信登录，请绑定手机号', -1)
})

/** WeChat's browser returns its user with a code. */
mall.post(openPaths.signIn.webSignIn, (c) => {
  const { outsideAccounts, users } = c.var.world
  const openId = outsideAccounts.provenBy(form(c).code)
  outsideAccounts.spend(form(c).code)
  if (!openId) return refuse(c, '微信授权已失效，请重新登录')
  const user = users.all.find(({ weChat }) => weChat === openId)
  return user ? letIn(c, user) : refuse(c, '该微信号尚未绑定账号，请使用验证码登录')
})

mall.post('/oauth/apple/login', json, unused({ platform: oneOf('apple') }), (c) => {
  const { outsideAccounts, users } = c.var.world
  const { userId, identityToken } = form(c)
  const appleId = outsideAccounts.provenBy(identityToken)
  outsideAccounts.spend(identityToken)
  if (!appleId || appleId !== userId) return refuse(c, 'Apple授权已失效，请重新登录')
  const user = users.all.find(({ apple }) => apple === appleId)
  return user ? letIn(c, user) : ok(c, { needBind: true, uniqueNo: outsideAccounts.prove(appleId) })
})

/** Links an Apple account. `find` returns the user, or the reason why there is none. */
const bindApple = (find: (c: Call, phone: string) => User | string) => (c: Call) => {
  const { outsideAccounts, smsCodes } = c.var.world
  const { oauthAccount, phone = '', code } = form(c)
  const apple = outsideAccounts.provenBy(oauthAccount)
  if (!apple) return refuse(c, 'Apple授权已失效，请重新登录')
  const complaint = codeComplaint(c, phone, code)
  if (complaint) return refuse(c, complaint)
  const user = find(c, phone)
  if (typeof user === 'string') return refuse(c, user)
  if (user.apple) return refuse(c, '该账号已绑定其他Apple账号')
  smsCodes.spend(phone)
  outsideAccounts.spend(oauthAccount)
  user.apple = apple
  return ok(c, null, '绑定成功')
}

mall.post('/oauth/apple/bind', json, once, bindApple(ownerOf))
mall.post(
  '/oauth/apple/bindVrel',
  json,
  once,
  bindApple((c, phone) => {
    const user = c.var.world.users.byId(form(c).vrelId ?? '')
    return user?.phone === phone ? user : '用户Id与手机号不匹配'
  }),
)

const deviceFields = unused({
  openId: id,
  equipment_type: text,
  equipment_edition: text,
  app_edition: text,
})
mall.post('/api/common/autoPhoneLogin', deviceFields, (c) => {
  const { outsideAccounts } = c.var.world
  const { token } = form(c)
  const phone = outsideAccounts.provenBy(token)
  outsideAccounts.spend(token)
  return phone ? letIn(c, ownerOf(c, phone)) : refuse(c, '本机号码校验失败，请使用其他方式登录')
})
