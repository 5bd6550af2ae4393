import type { BankCardChangeRecord, BoundBankCard } from '../../src/common/api/bankCards'
import { bankRegionOf } from '../../src/common/places/bankRegions'
import { cardStates } from '../../src/common/reviews'
import { openPaths } from '../../src/common/api/openPaths'
import { accepts, encrypted, id, phone, record, text, wrongField } from '../accepts'
import { timeText } from '../dates'
import { bankComplaint, bankOfNumber, banks, branchesOf } from '../records/banks'
import { identityOf, isIdentityOf } from '../records/identities'
import type { User } from '../records/users'
import { type Call, form, json, mall, mall2, ok, once, refuse, signedIn } from '../servers'

/** The bank card to which a user's money is paid out: bound at once, changed after a review. */

mall2.post('/api/common/shop/queryBankList', (c) =>
  ok(
    c,
    banks.map(({ code, shortName }) => ({ superBankCode: code, shortName })),
  ),
)

mall2.post(openPaths.account.queryBoundCard, signedIn, (c) => {
  const { user, world, cipher } = c.var
  const card = world.bankCards.of(user)
  if (!card) return ok(c)
  const { realName, idNumber } = identityOf(user)
  return ok(
    c,
    cipher.seal({
      bank_name: card.bankName,
      open_branch_bank: card.branch,
      bank_card_code: card.number,
      phone: card.phone,
      real_name: realName,
      card_id: idNumber,
    } satisfies BoundBankCard),
  )
})

const cardFields = accepts<
  Record<'acctOpenBranchName' | 'openBranchNank' | 'memberAcctNo' | 'mobile', string>
>({
  acctOpenBranchName: encrypted,
  openBranchNank: encrypted,
  memberAcctNo: encrypted,
  mobile: encrypted,
})

mall.post('/api/shop/bindUnionPayWithCheckCorp', signedIn, cardFields, (c) => {
  const { user, world, cipher } = c.var
  const field = (name: string) => cipher.open(form(c)[name] ?? '').trim()
  const card = {
    bankName: field('acctOpenBranchName'),
    branch: field('openBranchNank'),
    number: field('memberAcctNo'),
    phone: field('mobile'),
  }
  if (!user.verified) return refuse(c, '请先进行实名认证！')
  if (world.bankCards.of(user)) return refuse(c, '您已绑定银行卡，如需更换请申请更改')
  if (!card.branch) return refuse(c, '请输入开户支行')
  const complaint = bankComplaint(user, card)
  if (complaint) return refuse(c, complaint)
  world.bankCards.bind(user, card)
  return ok(c, null, '绑定成功')
})

mall2.post('/pa-member/query/latest/apply-record', signedIn, (c) => {
  const change = c.var.world.bankCards.lastChange(c.var.user)
  if (!change) return ok(c)
  const { at, status, reason = null, before, after } = change
  return ok<BankCardChangeRecord>(c, {
    reviewStatus: status,
    createdTime: timeText(at),
    failedReason: reason,
    oldBankName: before.bankName,
    oldOpenBranch: before.branch,
    oldBankCardNumber: before.number,
    newBankName: after.bankName,
    newOpenBranch: after.branch,
    newBankCardNumber: after.number,
  })
})

/** Progress of a card change: the user has verified their identity, and the bank has confirmed the new card. */
const proved = new WeakMap<User, { checked?: string }>()

mall.post('/pa-member/identity-verify', json, signedIn, once, (c) => {
  const { user, world } = c.var
  const { code, phone, ...identity } = form(c)
  if (phone !== user.phone) return refuse(c, '手机号与注册手机号不一致')
  const complaint = world.smsCodes.complaint(phone, code)
  if (complaint) return refuse(c, complaint)
  if (!isIdentityOf(user, identity)) return refuse(c, '身份信息核实不一致')
  world.smsCodes.spend(phone)
  proved.set(user, {})
  return ok(c)
})

mall.post('/pa-member/query/bank-info', json, signedIn, (c) => {
  const bank = bankOfNumber(form(c).bankCardNumber)
  return bank ? ok(c, { bankName: bank.name, bankId: bank.code }) : refuse(c, '未识别到该银行卡，请核对卡号')
})

mall.post('/pa-member/query/open-branch/list', json, signedIn, (c) => {
  const { bankId, province = '', city = '' } = form(c)
  const bank = banks.find(({ code }) => code === bankId)
  if (!bank) return refuse(c, '请先填写银行卡号')
  const wrong = wrongField({ city: bankRegionOf(province, city) })
  if (wrong) return refuse(c, wrong)
  return ok(c, { openBranchNameList: branchesOf(bank, city) })
})

type CheckedCard = Record<
  'bankCardNumber' | 'bankName' | 'idNumber' | 'openBranch' | 'phone' | 'realName',
  string
>

function changeComplaint(c: Call, card: Partial<CheckedCard>) {
  const { user, world } = c.var
  const { bankCardNumber: number = '', bankName = '', phone = '', openBranch } = card
  if (!proved.has(user) || !isIdentityOf(user, card)) return '请先完成身份核实'
  if (world.bankCards.lastChange(user)?.status === cardStates.inReview)
    return '您的银行卡信息正在审核中，请勿重复提交'
  if (!openBranch) return '请选择开户行名称'
  if (number === world.bankCards.of(user)?.number) return '新银行卡与当前绑定的银行卡相同'
  return bankComplaint(user, { number, phone, bankName })
}

const changeRules = {
  bankCardNumber: id,
  bankName: text,
  idNumber: id,
  openBranch: text,
  phone,
  realName: text,
}

mall.post(
  '/pa-member/update/bind-bank-card/check',
  json,
  signedIn,
  accepts<CheckedCard>(changeRules),
  (c) => {
    const card = form<CheckedCard>(c)
    const complaint = changeComplaint(c, card)
    if (complaint) return refuse(c, complaint)
    proved.set(c.var.user, { checked: card.bankCardNumber })
    return ok(c)
  },
)

interface CardChange {
  param: CheckedCard
  idCardPhoto: string
  signedImage: string
  applyReason: string
}

const changeFields = accepts<CardChange>({
  param: record<CheckedCard>(changeRules),
  idCardPhoto: text,
  signedImage: text,
  applyReason: text,
})

mall.post('/pa-member/commit', json, signedIn, changeFields, (c) => {
  const { user, world } = c.var
  const { param, idCardPhoto = '', signedImage = '', applyReason } = form<CardChange>(c)
  const complaint = changeComplaint(c, param ?? {})
  if (complaint) return refuse(c, complaint)
  if (!param || proved.get(user)?.checked !== param.bankCardNumber) return refuse(c, '请先核验银行卡信息')
  const isUploaded = (address: string) => world.uploads.has(address.split('/').at(-1)!)
  if (!isUploaded(idCardPhoto)) return refuse(c, '请上传本人手持身份证照片')
  if (!isUploaded(signedImage)) return refuse(c, '请签名')
  if (!applyReason) return refuse(c, '请选择申请原因')
  const { bankName, openBranch: branch, bankCardNumber: number, phone } = param
  world.bankCards.change({
    user,
    at: Date.now(),
    after: { bankName, branch, number, phone },
    idCardPhoto,
    signedImage,
  })
  proved.delete(user)
  return ok(c, null, '提交成功')
})
