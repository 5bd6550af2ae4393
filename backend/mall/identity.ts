/*
 * Runs identity verification for the signed-in user. initFaceVerify starts a check and returns its
 * id, and describeFaceVerify takes that id back and marks the user as verified once the check has
 * passed. The other two routes depend on that mark.
 */
import type { VerifiedIdentity } from '../../src/common/api/identity'
import { openPaths } from '../../src/common/api/openPaths'
import { text, unused } from '../accepts'
import { identityOf } from '../records/identities'
import { form, json, mall, ok, ownUser, refuse, refuseByCode, signedIn } from '../servers'

/** Identity verification, done once with a face check. */

mall.post(openPaths.account.realNameStatus, json, signedIn, ownUser('id'), (c) =>
  c.var.user.verified ? ok(c) : refuseByCode(c, '请先进行实名认证！', '0'),
)

mall.post('/api/faceAuthentication-info', json, signedIn, ownUser('id'), (c) => {
  const { user, cipher } = c.var
  // The identity is read only after this check, so unverified users get a refusal, not partial
  // data. What is returned afterwards is sealed with the request's cipher.
  if (!user.verified) return refuse(c, '请先进行实名认证！')
  const { realName, idNumber, front, back } = identityOf(user)
  return ok(
    c,
    cipher.seal({
      realName,
      cardId: idNumber,
      cardFrontImageUrl: front,
      cardBackImageUrl: back,
    } satisfies VerifiedIdentity),
  )
})

mall.post('/api/initFaceVerify', json, signedIn, unused({ appName: text }), (c) => {
  const { user, world } = c.var
  const { userId, deviceType } = form(c)
  if (userId !== user.userId) return refuse(c, '用户信息不匹配')
  if (!deviceType) return refuse(c, '无法识别设备，请升级App后重试')
  const certifyId = world.faceChecks.start(user)
  // start() yields no id once the day's attempts are used up, which is the only case the message
  // covers.
  return certifyId ? ok(c, certifyId) : refuse(c, '当天实人认证次数已用完，请明天再试')
})

mall.post('/api/describeFaceVerify', json, signedIn, ownUser('userId'), (c) => {
  const { user, world } = c.var
  if (!world.faceChecks.hasPassed(user, form(c).certifyId)) return refuse(c, '实名认证未通过')
  // Set only after hasPassed has accepted this certifyId for this user.
  user.verified = true
  return ok(c, null, '认证通过')
})
