/*
 * Handles text-message codes, password sign-in, registration, password resets and sign-out.
 * Registration and reset both follow a request for a code: they check it with smsCodes.complaint,
 * use it up with spend, and only then change world.users. Sign-out and the phone binding identify
 * the session by the authorization header.
 */
import { openPaths } from '../../src/common/api/openPaths'
import { createHash } from 'node:crypto'
import { oneOf, optional, unused } from '../accepts'
import { form, mall, mall2, ok, once, refuse, signedIn, type Call } from '../servers'
import { sendCode } from '../textMessages'

/** Registration, sign-in, sign-out and passwords. */

const isPhone = (text: string | undefined): text is string => /^1[2-9]\d{9}$/.test(text ?? '')
/**
 * A missing field becomes '' without reaching the cipher. Registration then turns it down by its
 * own checks, since '' is no phone number and is shorter than 6 characters.
 */
const opened = (c: Call, text: string | undefined) => (text ? c.var.cipher.open(text) : '')

mall2.post(openPaths.signIn.sendSmsCode, unused({ countryCode: optional(oneOf('', '86', '001')) }), (c) => {
  const { mobile, sign } = form(c)
  if (!isPhone(mobile)) return refuse(c, '手机号不正确')
  // The client has to build the same text, mobile number, colon and message key, and send its MD5
  // in lowercase hex. Any change to this format makes the signatures of existing clients fail.
  const expected = createHash('md5').update(`${mobile}:${c.var.settings.APP_MESSAGE_KEY}`).digest('hex')
  if (sign !== expected) return refuse(c, '签名错误')
  // Comes last because it sends the message: a bad number or signature must not trigger one.
  if (!sendCode(c, mobile)) return refuse(c, '验证码发送过于频繁，请稍后再试')
  return ok(c, null, '验证码已发送')
})

mall.post(openPaths.signIn.passwordLogin, (c) => {
  const { phone, pwd } = form(c)
  const { users } = c.var.world
  const user = users.byPhone(opened(c, phone))
  if (!user) return refuse(c, '该手机号尚未注册')
  // Has to precede the comparison, because opened gives '' for a missing pwd, which would equal an
  // empty stored password.
  if (!user.password) return refuse(c, '您还未设置密码，请使用验证码登录')
  if (user.password !== opened(c, pwd)) return refuse(c, '手机号或密码错误')
  return ok(c, c.var.cipher.seal(users.info(user, users.signIn(user))), '登录成功')
})

mall.post('/api/common/logout', (c) => {
  c.var.world.users.signOut(c.req.header('authorization'))
  return ok(c)
})

/** Finds the person who recommended the app, by id or phone number. */
mall.post('/api/common/omryuser/queryUserByIdtwo', (c) => {
  const { user_Id } = form(c)
  const user = c.var.world.users.named(String(user_Id))
  return user ? ok(c, user.userId) : refuse(c, '推荐人不存在')
})

mall.post('/api/common/addNewUserBySmsByReUserId', once, (c) => {
  const { code, phone: sentPhone, pwd, relationUserId } = form(c)
  const { users, smsCodes } = c.var.world
  const phone = opened(c, sentPhone)
  if (!isPhone(phone)) return refuse(c, '手机号不正确')
  if (users.byPhone(phone)) return refuse(c, '该手机号已注册，请直接登录')
  // The recommender is optional, but an id that is sent must belong to a user.
  if (relationUserId && !users.byId(relationUserId)) return refuse(c, '推荐人不存在')
  const password = opened(c, pwd)
  if (password.length < 6) return refuse(c, '密码至少 6 位')
  // The code is checked last and spent only when nothing can refuse the request any more, so a
  // password that is too short leaves the code usable for another try.
  const complaint = smsCodes.complaint(phone, code)
  if (complaint) return refuse(c, complaint)
  smsCodes.spend(phone)
  users.register(phone, password, relationUserId)
  return ok(c, null, '注册成功')
})

mall.post('/api/common/omryuser/forgetPassword', once, (c) => {
  const { phone = '', pwd = '', rePwd, code } = form(c)
  const { users, smsCodes } = c.var.world
  const user = users.byPhone(phone)
  if (!user) return refuse(c, '该手机号尚未注册')
  // rePwd has no default, so leaving it out counts as a mismatch even when pwd is missing too.
  if (pwd !== rePwd) return refuse(c, '两次密码不一致')
  if (pwd.length < 6) return refuse(c, '密码至少 6 位')
  const complaint = smsCodes.complaint(phone, code)
  if (complaint) return refuse(c, complaint)
  smsCodes.spend(phone)
  users.setPassword(user, pwd)
  return ok(c, null, '密码已重置，请重新登录')
})

mall.post(openPaths.signIn.bindRegistrationIDWithToken, signedIn, (c) => {
  const { registrationId } = form(c)
  if (registrationId) c.var.world.users.registerPhone(registrationId, c.req.header('authorization'))
  return ok(c)
})
