import type { Bank } from '../../src/common/api/bankCards'
import type { CorporateCardChange, CorporateCardRecord } from '../../src/common/api/corporateCards'
import { accepts, count, encrypted, text, unused } from '../accepts'
import { banks } from '../records/banks'
import { type Call, form, json, mall, ok, refuse, rowsPage, signedIn } from '../servers'
import { sendCode } from '../textMessages'

/** The company's account to which a shop's money is paid out. Changes require an SMS code. */

mall.post('/api/bandingCard/user', json, signedIn, (c) => {
  const card = c.var.world.corporateCards.of(c.var.user)
  if (!card) return ok(c)
  const { bankName, companyName, number: bankCardCode } = card
  return ok(c, c.var.cipher.seal({ bankName, companyName, bankCardCode } satisfies CorporateCardRecord))
})

mall.post('/api/common/shop/listBank', json, signedIn, unused({ target: text, totalPage: count }), (c) => {
  const { keyword = '', pageNo, pageSize } = form(c)
  const found = banks.filter(({ name, shortName }) => (name + shortName).includes(keyword.trim()))
  const rows = found.map(({ code, shortName }): Bank => ({ superBankCode: code, shortName }))
  return ok(c, rowsPage(rows, pageNo, pageSize))
})

mall.post('/api/withdrawal/sendMessage', json, signedIn, (c) => {
  const { user, world } = c.var
  if (!sendCode(c, user.phone)) return refuse(c, '验证码发送过于频繁，请稍后再试')
  return ok(c, world.corporateCards.left(user), '验证码已发送')
})

const cardFields = accepts<CorporateCardChange>({
  openBankName: text,
  openBankAdd: text,
  companyName: encrypted,
  bankCardCode: encrypted,
  verificationCode: text,
  superBankCode: encrypted,
})

function bind(c: Call) {
  const { user, world, cipher } = c.var
  const sent = form<CorporateCardChange>(c)
  const field = (text = '') => cipher.open(text).trim()
  const bank = banks.find(({ code }) => code === field(sent.superBankCode))
  const [branch, companyName, number] = [
    sent.openBankAdd?.trim() ?? '',
    field(sent.companyName),
    field(sent.bankCardCode),
  ]
  if (!bank || bank.shortName !== sent.openBankName) return refuse(c, '请选择所属银行')
  if (!branch) return refuse(c, '请填写所属支行')
  if (!companyName) return refuse(c, '请输入银行账户名称')
  if (!/^\d{8,26}$/.test(number)) return refuse(c, '银行账号有误，请核对后重新输入')
  const complaint = world.smsCodes.complaint(user.phone, sent.verificationCode)
  if (complaint) return refuse(c, complaint)
  if (world.corporateCards.left(user) < 1) return refuse(c, '今日绑定或修改银行卡次数已用完，请明天再试')
  world.smsCodes.spend(user.phone)
  world.corporateCards.count(user)
  world.corporateCards.bind(user, { bankName: bank.shortName, branch, companyName, number })
  return undefined
}

mall.post('/api/shop/bandingCard', json, signedIn, cardFields, (c) => {
  if (c.var.world.corporateCards.of(c.var.user)) return refuse(c, '您已绑定银行卡，如需更换请修改')
  return bind(c) ?? ok(c, null, '绑定成功')
})

mall.post('/api/shop/bandingCardUpdate', json, signedIn, cardFields, (c) => {
  if (!c.var.world.corporateCards.of(c.var.user)) return refuse(c, '您还没有绑定银行卡')
  return bind(c) ?? ok(c, null, '修改成功')
})
