/*
 * Leads a user through steps that build on each other: a verified identity, then a bank card, then
 * a password confirmed by a code to the card's phone. The first comes either from the mall or from
 * a face check, and both handlers take a function that says what follows, such as applying as an
 * anchor. Verified users, cards and passwords are kept in `ownersOf`, the application on the user.
 * It waits with status 1 until a switch sets 2 for approved or 3 for rejected.
 */
import type { LiveBankCard } from '../../src/common/api/liveIdentity'
import { id, oneOf, unused } from '../accepts'
import { identityOf } from '../records/identities'
import type { User } from '../records/users'
import type { World } from '../records/world'
import { type Call, form, liveSignedIn, ownAccount, ok, once, portal, refuse } from '../servers'
import { addNote, addSwitches } from '../switches/page'
import { sendCode } from '../textMessages'
import { ownersOf } from './owners'

/** Identities of live accounts, applications of anchors, and their bank cards and passwords. */

const identity = (c: Call) => {
  const { user, world } = c.var
  // Nothing is returned before the user is verified for the portal, even if the mall already knows
  // the identity.
  if (!ownersOf(world).verified.has(user)) return undefined
  const { realName, idNumber: idCardNo } = identityOf(user)
  return { realName, idCardNo }
}
portal.get('/portal/realNameInfo/local', liveSignedIn, ownAccount('accountId'), (c) => ok(c, identity(c)))
portal.post('/portal/realNameInfo/local/user/info', liveSignedIn, ownAccount('accountId'), (c) =>
  ok(c, identity(c)),
)

/** Submits an application to become an anchor. The portal's staff review it. */
function apply(user: User) {
  // An approved anchor stays approved. In every other case the application starts anew, which also
  // clears the reason of an earlier rejection.
  if (user.anchor?.verifyStatus !== 2) user.anchor = { accountType: 0, verifyStatus: 1, verifyReason: '' }
}

/** Handles a request in which the user allows the portal to fetch the identity from the mall. */
const takeFromMall = (then: (user: User) => void) => (c: Call) => {
  const { user, world } = c.var
  const { verified } = ownersOf(world)
  // Being verified in either place is enough. The portal remembers it below, so later requests
  // don't depend on the mall's flag.
  if (!verified.has(user) && !user.verified) return refuse(c, '暂无实名信息，请进行人脸识别验证')
  // Must come before `then`, so that an application is made by a user who already counts as
  // verified.
  verified.add(user)
  then(user)
  return ok(c)
}
const identified = unused({ vrelUserId: id, anchorType: oneOf(0) })
portal.get('/portal/anchor/info', liveSignedIn, ownAccount('accountId'), identified, takeFromMall(apply))
portal.get(
  '/portal/realNameInfo',
  liveSignedIn,
  ownAccount('accountId'),
  identified,
  takeFromMall(() => {}),
)

portal.post('/portal/anchor/api/initFaceVerify', liveSignedIn, ownAccount('accountId'), (c) => {
  const { user, world } = c.var
  const { appName, deviceType } = form(c)
  if (!appName || !deviceType) return refuse(c, '无法识别设备，请升级App后重试')
  // Tested before a check is started, so a verified user doesn't begin another. The separate code
  // lets the app tell this case from a failure.
  if (ownersOf(world).verified.has(user)) return refuse(c, '已实名认证', 8100)
  // No id comes back when the user has no checks left for the day.
  const certifyId = world.faceChecks.start(user)
  return certifyId ? ok(c, { certifyId }) : refuse(c, '当天实人认证次数已用完，请明天再试')
})

const describeFace = (then: (user: User) => void) => (c: Call) => {
  const { user, world } = c.var
  // The check must have been passed by this same user, so an id from someone else's check is of no
  // use.
  if (!world.faceChecks.hasPassed(user, form(c).certifyId)) return refuse(c, '实名认证未通过')
  ownersOf(world).verified.add(user)
  then(user)
  return ok(c)
}
portal.post(
  '/portal/anchor/api/describeFaceVerify',
  liveSignedIn,
  ownAccount('accountId'),
  identified,
  describeFace(apply),
)
portal.post(
  '/portal/realNameInfo/api/describeFaceVerify',
  liveSignedIn,
  ownAccount('accountId'),
  identified,
  describeFace(() => {}),
)
portal.post('/portal/anchor/api/anchor', liveSignedIn, ownAccount('accountId'), identified, (c) => {
  const { user, world } = c.var
  // For users who verified earlier and now only need to apply.
  if (!ownersOf(world).verified.has(user)) return refuse(c, '请先完成实名认证')
  apply(user)
  return ok(c)
})

const cardOf = (c: Call) => ownersOf(c.var.world).cards.get(c.var.user)

portal.get(
  '/portal/realNameInfo/bank',
  liveSignedIn,
  ownAccount('accountId'),
  unused({ vrelUserId: id }),
  (c) => {
    const card = cardOf(c)
    // A missing card is an error with its own code here, while the local variant below answers
    // with success and no data.
    return card ? ok(c, card) : refuse(c, '未绑定银行卡', 8011)
  },
)
portal.post('/portal/realNameInfo/local/bank', liveSignedIn, ownAccount('accountId'), (c) => ok(c, cardOf(c)))

portal.post('/portal/realNameInfo/api/updateRealNameInfo', liveSignedIn, ownAccount('accountId'), (c) => {
  const { user, world } = c.var
  const sent = form<LiveBankCard>(c)
  const { verified, cards, checkCard } = ownersOf(world)
  const bound = cards.get(user)
  const { id } = sent
  // A missing field becomes an empty string, so the test for completeness catches it together with
  // fields of spaces only.
  const field = (name: keyof LiveBankCard) => (sent[name] ?? '').trim()
  // Built field by field in a fixed order, because the comparison below is between JSON texts. The
  // id comes from the bound card or the user's number, not from the request.
  const card: LiveBankCard = {
    id: bound?.id ?? `B${user.userId}`,
    realName: field('realName'),
    idCardNo: field('idCardNo'),
    branch: field('branch'),
    bank: field('bank'),
    bankCardNo: field('bankCardNo'),
    reservePhone: field('reservePhone'),
  }
  if (!verified.has(user)) return refuse(c, '请先完成实名认证')
  if (Object.values(card).some((text) => !text)) return refuse(c, '请填写完整的银行卡信息')
  // The response to the same request may have been lost.
  if (JSON.stringify(card) === JSON.stringify(bound)) return ok(c)
  // Changing a card requires the id of the bound one. This must follow the test for a repeated
  // request: a first binding sent again may carry no id, and would be refused here although it had
  // succeeded.
  if (bound && id !== bound.id) return refuse(c, '您已绑定银行卡，请刷新后重试')
  // Returns the reason when the card doesn't fit the user, and the old card then stays bound.
  const wrong = checkCard(user, card)
  if (wrong) return refuse(c, wrong)
  cards.set(user, card)
  return ok(c)
})

portal.post(
  '/portal/realNameInfo/local/user/realNameOrPaypassword',
  liveSignedIn,
  ownAccount('accountId'),
  (c) =>
    ok(c, {
      realName: identity(c)?.realName,
      // The app only needs to know whether there is a password.
      payPassword: ownersOf(c.var.world).passwords.has(c.var.user) ? '******' : '',
    }),
)

const codeFields = unused({ templateCode: oneOf('2215067'), redisKeyEnum: oneOf('update_password') })
portal.post('/portal/common/sms/sendLoginMessage', liveSignedIn, codeFields, (c) => {
  const phone = cardOf(c)?.reservePhone
  // A code goes only to the phone reserved with the bank card, so without a card no password can
  // be set.
  if (!phone || form(c).phoneNumbers !== phone) return refuse(c, '请先绑定银行卡')
  return sendCode(c, phone) ? ok(c, null, '验证码已发送') : refuse(c, '验证码发送过于频繁，请稍后再试')
})

const passwordFields = unused({ templateCode: oneOf('2215067') })
portal.post('/portal/realNameInfo/api/updatePayPassword', liveSignedIn, passwordFields, once, (c) => {
  const { payPassword = '', rePayPassword, reservePhone, code } = form(c)
  const { user, world } = c.var
  const { passwords } = ownersOf(world)
  const phone = cardOf(c)?.reservePhone
  if (!phone || reservePhone !== phone) return refuse(c, '请先绑定银行卡')
  // Exactly six digits. The default of an empty string makes a missing password fail here too.
  if (!/^\d{6}$/.test(payPassword)) return refuse(c, '请设置六位密码')
  if (payPassword !== rePayPassword) return refuse(c, '两次输入密码不一致')
  // The code is tested last, so a mistyped password doesn't cost the user the code.
  const wrong = world.smsCodes.complaint(phone, code)
  if (wrong) return refuse(c, wrong)
  // Spent only when everything else is right, so that the same code cannot set a password again.
  world.smsCodes.spend(phone)
  passwords.set(user, payPassword)
  return ok(c)
})

/**
 * Makes one switch for each decision. With an empty `usual` the `ask` is empty too, so approving
 * asks for no reason.
 */
const review = (label: string, state: 2 | 3, usual = '') => ({
  label,
  ask: usual && '原因',
  run({ users }: World, reason: string) {
    // Decides on all waiting applications at once. The list is made before any status changes, so
    // its length is still the right number for the message.
    const waiting = users.all.filter(({ anchor }) => anchor?.verifyStatus === 1)
    for (const user of waiting)
      user.anchor = {
        accountType: state === 2 ? 1 : 0,
        verifyStatus: state,
        verifyReason: reason || usual,
      }
    return `${label}：${waiting.length}人`
  },
})
addSwitches('主播认证', [
  review('通过主播申请', 2),
  review('驳回主播申请', 3, '直播经营范围与实名信息不符，请补充说明后重新申请'),
])

addNote((world) => ({
  title: '直播收入安全密码',
  rows: [...ownersOf(world).passwords.all].map(([{ nickname, phone }, { digits }]) => [
    nickname,
    phone,
    digits,
  ]),
}))
