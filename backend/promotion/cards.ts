/*
 * Binds a bank card to a market account and handles requests to replace it. The first card is
 * stored at once by `insertBankInfo`. A replacement takes three calls in order: `userVerify`,
 * `bankVerify`, then `bankUpdate`, with the progress kept per account in `proved`. The request
 * then waits as `account.cardChange` until one of the switches at the end approves or refuses it,
 * and the old card stays in place until approval.
 */
import type {
  CardChangeRequest,
  MarketBranch,
  MarketCardChange,
  MarketCardReview,
} from '../../src/common/api/promotionAccount'
import { bankRegionOf } from '../../src/common/places/bankRegions'
import { cardStates, type CardState } from '../../src/common/reviews'
import { timeText } from '../dates'
import { accepts, encrypted, id, matches, oneOf, text, unused, wrongField } from '../accepts'
import { bankComplaint, bankOfNumber, banks, branchesOf } from '../records/banks'
import { isIdentityOf } from '../records/identities'
import type { World } from '../records/world'
import { form, ok, refuse, type Call } from '../servers'
import { addSwitches } from '../switches/page'
import type { Account } from './accounts'
import { isUploaded, own } from './calls'
import { marketOf } from './marketOf'
import { secretNumber } from './secretNumber'

/** The bank card to which the market pays out: bound at once, changed after a review. */

const opened = (c: Call, name: string) => c.var.cipher.open(form(c)[name] ?? '')
/**
 * The form field `cardNumber` holds the identity number here; the bank card's number is sent as
 * `bankNumber`.
 */
const identityIn = (c: Call) => ({ realName: opened(c, 'realName'), idNumber: opened(c, 'cardNumber') })

own('/api/login/insertBankInfo', (c, account) => {
  const { user, verified, password, card: bound } = account
  const card = {
    bankName: opened(c, 'bankName'),
    branch: opened(c, 'openBankAdd'),
    number: opened(c, 'bankNumber'),
    phone: opened(c, 'reservePhone'),
  }
  // The account name is encrypted in this form, so it is opened before the comparison.
  if (opened(c, 'accounts') !== account.name) return refuse(c, '无权操作该账号')
  if (!verified) return refuse(c, '您未进行个人认证，暂无法绑卡')
  if (!password) return refuse(c, '请设置管理密码')
  // The missing password is refused first, so this comparison is always made against one that has
  // been set.
  if (opened(c, 'tradingPwd') !== password) return refuse(c, '管理密码错误')
  // Already bound, perhaps by the same tap.
  if (bound?.number === card.number) return ok(c, null, '绑定成功')
  // A different card cannot overwrite the bound one here; it has to go through the change request.
  if (bound) return refuse(c, '您已绑定银行卡，如需更换请申请更改')
  if (!isIdentityOf(user, identityIn(c))) return refuse(c, '身份信息核实不一致')
  if (!bankRegionOf(opened(c, 'provName'), opened(c, 'areaName'))) return refuse(c, '请选择开户所在地')
  const complaint = bankComplaint(user, card)
  if (complaint) return refuse(c, complaint)
  account.card = card
  return ok(c, null, '绑定成功')
})

const bankFields = unused({ realName: text, bankProvince: text, page: oneOf(1) })
own('/api/bank/bankQuery', bankFields, (c) => {
  const { bankCity = '', keyword = '' } = form(c)
  // The card number decides the bank if it is recognised. Otherwise the keyword must contain a
  // bank's whole name, as '工商银行湖滨' contains '工商银行'. An empty keyword matches no bank.
  const bank =
    bankOfNumber(opened(c, 'bankNumber')) ?? banks.find(({ name }) => keyword && keyword.includes(name))
  const rows = bank
    ? branchesOf(bank, bankCity).map((lName): MarketBranch => ({ bank: bank.name, lName }))
    : []
  // One page: the keyword finds the others.
  return ok(c, { data: rows.filter(({ lName }) => lName.includes(keyword)).slice(0, 5) })
})

/** Progress of a card change: the user has verified their identity, and the bank has confirmed the new card. */
const proved = new WeakMap<Account, { checked?: string }>()

// First step of a change: the registered phone, the SMS code and the identity must all be right.
// The code is spent only after the identity matches, so a typing error there can be corrected with
// the same code.
own('/api/bank/userVerify', unused({ accounts: id }), (c, account) => {
  const { phone } = account.user
  const { smsCodes } = c.var.world
  if (opened(c, 'registerPhone') !== phone) return refuse(c, '手机号与注册手机号不一致')
  const complaint = smsCodes.complaint(phone, form(c).code)
  if (complaint) return refuse(c, complaint)
  if (!isIdentityOf(account.user, identityIn(c))) return refuse(c, '身份信息核实不一致')
  smsCodes.spend(phone)
  // Starting over drops a card number checked earlier, so `bankVerify` has to be repeated.
  proved.set(account, {})
  return ok(c)
})

/**
 * Conditions shared by the second and third steps. They are tested in both because the steps are
 * separate requests, and the identity is sent again each time. The result is undefined if nothing
 * stands in the way.
 */
function changeComplaint(c: Call, account: Account) {
  if (!proved.has(account) || !isIdentityOf(account.user, identityIn(c))) return '请先完成身份核实'
  if (account.cardChange?.status === cardStates.inReview) return '您的银行卡信息正在审核中，请勿重复提交'
  if (opened(c, 'bankNumber') === account.card?.number) return '新银行卡与当前绑定的银行卡相同'
  return undefined
}

own('/api/bank/bankVerify', (c, account) => {
  const number = opened(c, 'bankNumber')
  // `??` stops at the first complaint, so the bank is asked only after the progress, the identity
  // and the password are in order.
  const complaint =
    changeComplaint(c, account) ??
    (opened(c, 'tradingPwd') === account.password ? undefined : '管理密码错误') ??
    bankComplaint(account.user, {
      number,
      phone: opened(c, 'reservePhone'),
      bankName: bankOfNumber(number)?.name ?? '',
    })
  if (complaint) return refuse(c, complaint)
  // Remembers which number was checked; `bankUpdate` accepts no other.
  proved.set(account, { checked: number })
  return ok(c)
})

const updateFields = accepts<CardChangeRequest & { userId: string }>({
  userId: id,
  bankNumber: encrypted,
  realName: encrypted,
  cardNumber: encrypted,
  reservePhone: encrypted,
  bankName: text,
  bankProvince: text,
  bankCity: text,
  bankProvinceCode: matches(/^\d{4}$/),
  bankCityCode: matches(/^\d{4}$/),
  openBankAdd: text,
  cardImg: text,
  signImg: text,
  reason: text,
})

own('/api/bank/bankUpdate', updateFields, (c, account) => {
  const complaint = changeComplaint(c, account)
  if (complaint) return refuse(c, complaint)
  const { bankName = '', openBankAdd = '', cardImg, signImg, reason, ...sent } = form(c)
  const region = bankRegionOf(sent.bankProvince ?? '', sent.bankCity ?? '')
  // The region holds the province first and the city second, and each code sent must equal the id
  // at its place. An unknown pair of names gives no region, which marks the city as wrong.
  const wrong = wrongField({
    bankCity: region,
    bankProvinceCode: region?.[0].id === sent.bankProvinceCode,
    bankCityCode: region?.[1].id === sent.bankCityCode,
  })
  if (wrong) return refuse(c, wrong)
  const number = opened(c, 'bankNumber')
  // After the first step alone `checked` is undefined and matches no number. There must also be a
  // current card, as the request records it as `before`.
  if (proved.get(account)?.checked !== number || !account.card) return refuse(c, '请先核验银行卡信息')
  if (!isUploaded(c, cardImg)) return refuse(c, '请上传本人手持身份证照片')
  if (!isUploaded(c, signImg)) return refuse(c, '请签名')
  if (!reason || !openBankAdd) return refuse(c, '请填写完整的开户行信息')
  const after = { bankName, branch: openBankAdd, number, phone: opened(c, 'reservePhone') }
  // An account holds one request. A new one replaces an approved or refused one, while
  // `changeComplaint` keeps out a second during review.
  account.cardChange = {
    id: secretNumber(),
    at: Date.now(),
    status: cardStates.inReview,
    before: account.card,
    after,
  }
  // The proof is used up, so another change starts again with `userVerify`.
  proved.delete(account)
  return ok(c, null, '提交成功')
})

// Without a request the data is undefined. The reason for a refusal is left to `bankUpdateLog`.
own('/api/bank/bankUpdateQuery', (c, { cardChange }) =>
  ok<MarketCardChange | undefined>(c, cardChange && { id: cardChange.id, auditStatus: cardChange.status }),
)

own('/api/bank/bankUpdateLog', (c, { cardChange }) => {
  // Only the latest request is kept, so the id of an earlier one is refused.
  if (!cardChange || cardChange.id !== String(form(c).id)) return refuse(c, '申请记录不存在')
  const { at, status, reason, before, after } = cardChange
  return ok(
    c,
    c.var.cipher.seal({
      createTime: timeText(at),
      auditStatus: status,
      auditReason: reason,
      bankBefore: before.bankName,
      openBankAddBefore: before.branch,
      bankNumberBefore: before.number,
      bank: after.bankName,
      openBankAdd: after.branch,
      bankNumber: after.number,
    } satisfies MarketCardReview),
  )
})

for (const path of ['/api/znxs/verify', '/api/znxs/verifyInsertBank'])
  own(path, (c) => (isUploaded(c, form(c).url) ? ok(c) : refuse(c, '签名无法识别，请重新签名')))

/**
 * Builds a switch that settles the waiting requests of all accounts. `ask` is set only if there is
 * a usual reason, which here applies to the refusal.
 */
const review = (label: string, status: CardState, usual?: string) => ({
  label,
  ask: usual && '原因',
  run(world: World, reason: string) {
    // The list is fixed before any status changes, so its length is the number handled: with two
    // waiting, the result ends in '：2笔'.
    const pending = marketOf(world).accounts.all.filter(
      ({ cardChange }) => cardChange?.status === cardStates.inReview,
    )
    for (const account of pending) {
      // An empty reason falls back to the usual one; an approval has none, so its reason may stay
      // undefined.
      Object.assign(account.cardChange!, { status, reason: reason || usual })
      // Approval is the moment at which the new card replaces the old one.
      if (status === cardStates.approved) account.card = account.cardChange!.after
    }
    return `${label}：${pending.length}笔`
  },
})

addSwitches('推广市场', [
  review('通过推广市场银行卡变更', cardStates.approved),
  review('驳回推广市场银行卡变更', cardStates.refused, '手持身份证照片不清晰，请重新上传'),
])
