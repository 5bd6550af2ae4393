/*
 * Signs mall users in to the market and handles what an account must provide there: a passed face
 * check, a password and signed agreements. Login comes first, since it issues the token that the
 * `own` routes need; those receive the account of the signed-in user, while the agreement route is
 * registered with `open`. The results are kept on the `Account` object itself, where the card
 * routes later read `verified` and `password`.
 */
import type { MarketAccount } from '../../src/common/api/promotionAccount'
import type { MarketUser } from '../../src/common/signIn/marketSignIn'
import { identityOf } from '../records/identities'
import { form, ok, promotion, refuse, refuseByCode, type Call } from '../servers'
import type { Account } from './accounts'
import { isUploaded, open, own } from './calls'
import { marketOf } from './marketOf'

/** A user's identity in the market: signed in with the mall's token, and the data that the user has provided. */

const proofOf = ({ user, verified }: Account) => {
  // Before the face check has passed, the reply has a status but no identity data.
  if (!verified) return { auditStatus: 0 }
  const { realName, idNumber: cardNumber, front, back } = identityOf(user)
  return { auditStatus: 2, realName, cardNumber, cardFrontImageUrl: front, cardBackImageUrl: back }
}

promotion.post('/api/common/login/loginFromVREL', (c) => {
  const { world, cipher } = c.var
  const { phone = '', vrelToken } = form(c)
  // Anyone could encrypt a phone number, so the token must prove the identity.
  const user = world.users.byToken(vrelToken)
  if (!user) return refuse(c, '登录已失效，请重新登录', 1011004)
  if (cipher.open(phone) !== user.phone) return refuse(c, '手机号与登录账号不一致')
  if (world.conditions.promotionSuspended) return refuseByCode(c, '账号已暂停使用', '-101')
  // The first sign-in creates the account. This comes after the refusals, so a refused request
  // adds none.
  const account = marketOf(world).accounts.of(user)
  const { auditStatus, realName, cardNumber } = proofOf(account)
  const loginUser: MarketUser = {
    id: account.id,
    accounts: account.name,
    phone: user.phone,
    auditStatus,
    realName,
    cardNumber,
  }
  return ok(c, cipher.seal({ loginUser, token: world.promotionSignIns.issue(user) }))
})

own('/api/login/queryUserByAccounts', (c, account) => {
  const { user, password, card } = account
  if (form(c).accounts !== account.name) return refuse(c, '无权查看该账号')
  // The password itself is never sent: if one is set, six asterisks take its place.
  return ok(
    c,
    c.var.cipher.seal({
      id: account.id,
      phone: user.phone,
      userName: user.nickname,
      headAdd: user.avatar,
      tradingPwd: password && '******',
      bankNumber: card?.number,
      bankName: card?.bankName,
      ...proofOf(account),
    } satisfies MarketAccount),
  )
})

own('/api/login/RealPersonAuthentication', (c, { user }) => {
  if (!form(c).metaInfo) return refuse(c, '无法识别设备，请升级App后重试')
  const certifyId = c.var.world.faceChecks.start(user)
  return certifyId ? ok(c, certifyId) : refuse(c, '当天实人认证次数已用完，请明天再试')
})

own('/api/login/DescribeFaceVerify', (c, account) => {
  if (!c.var.world.faceChecks.hasPassed(account.user, form(c).CertifyId)) return refuse(c, '实名认证未通过')
  // From here on `proofOf` reveals the identity data, and a bank card can be bound.
  account.verified = true
  return ok(c, null, '认证通过')
})

/** Sets a password after checking the SMS code. */
function setPassword(c: Call, account: Account, done: string) {
  const { accounts, noteNum, pwdo = '', pwdt = '' } = form(c)
  const { phone } = account.user
  const { smsCodes } = c.var.world
  const password = c.var.cipher.open(pwdo)
  if (accounts !== account.name) return refuse(c, '无权操作该账号')
  if (!/^\d{6}$/.test(password)) return refuse(c, '密码必须为6位数字')
  if (c.var.cipher.open(pwdt) !== password) return refuse(c, '两次输入密码不一致')
  // The code is checked last and spent only after it passes, so a mistyped password does not cost
  // the user their SMS code.
  const complaint = smsCodes.complaint(phone, noteNum)
  if (complaint) return refuse(c, complaint)
  smsCodes.spend(phone)
  account.password = password
  return ok(c, null, done)
}

// This route and the next share `setPassword` and differ in the state they require: here no
// password may exist yet, there one must.
own('/api/login/insertTradingPwd', (c, account) =>
  account.password ? refuse(c, '您已设置管理密码') : setPassword(c, account, '设置成功'),
)
own('/api/login/updateTradingPwd', (c, account) =>
  account.password ? setPassword(c, account, '修改成功') : refuse(c, '您还未设置管理密码'),
)

open('/api/common/companyAgreementAdd', (c, { agreements }) => {
  const { shopId = '', content = '' } = form(c)
  if (!marketOf(c.var.world).enterprises.some(({ id }) => id === shopId)) return refuse(c, '企业不存在')
  // Only the part after the last slash is looked up: 'files/a.png' counts as uploaded if 'a.png'
  // is known.
  if (!isUploaded(c, content)) return refuse(c, '请签署推广员协议')
  // Signing again for the same enterprise replaces the earlier picture.
  agreements.set(shopId, content)
  return ok(c, null, '签署成功')
})
