import { identityOf } from './identities'
import type { User } from './users'

/** A simulated bank. It knows the holder of each card and the phone number registered for it. */
interface Bank {
  code: string
  shortName: string
  name: string
  /** First digits of the bank's card numbers. */
  prefix: string
}

const bank = (code: string, shortName: string, name: string, prefix: string): Bank => ({
  code,
  shortName,
  name,
  prefix,
})

export const banks = [
  bank('102100099996', '工商银行', '中国工商银行', '622202'),
  bank('105100000017', '建设银行', '中国建设银行', '621700'),
  bank('103100000026', '农业银行', '中国农业银行', '622848'),
  bank('104100000004', '中国银行', '中国银行', '621661'),
  bank('301290000007', '交通银行', '交通银行', '622260'),
  bank('403100000004', '邮储银行', '中国邮政储蓄银行', '621799'),
  bank('308584000013', '招商银行', '招商银行', '621483'),
  bank('310290000013', '浦发银行', '上海浦东发展银行', '621792'),
  bank('302100011000', '中信银行', '中信银行', '621771'),
  bank('303100000006', '光大银行', '中国光大银行', '622660'),
  bank('305100000013', '民生银行', '中国民生银行', '622622'),
  bank('309391000011', '兴业银行', '兴业银行', '622908'),
  bank('307584007998', '平安银行', '平安银行', '622155'),
  bank('304100040000', '华夏银行', '华夏银行', '622630'),
]

export const bankOfNumber = (number = '') =>
  number.length >= 16 ? banks.find(({ prefix }) => number.startsWith(prefix)) : undefined

export const branchesOf = ({ name }: Bank, city: string) =>
  ['分行营业部', '解放路支行', '人民路支行', '高新支行', '城东支行', '火车站支行'].map(
    (branch) => name + city.replace(/市$/, '') + branch,
  )

/** The two cards that banks have issued to a user. The second is registered with an older phone number. */
export function cardsOf(user: User) {
  const id = Number(user.userId)
  return [id, id + 5].map((place, index) => {
    const issuer = banks[place % banks.length]!
    const phone = index ? `139${user.phone.slice(3)}` : user.phone
    return {
      bank: issuer,
      number: `${issuer.prefix}020${String(id * 7919 + index * 4321).padStart(10, '0')}`,
      phone,
    }
  })
}

/** Why a bank rejects a card that a user has entered; undefined when it is correct. */
export function bankComplaint(user: User, card: { number: string; phone: string; bankName: string }) {
  const issuer = bankOfNumber(card.number)
  if (!issuer) return '银行卡号有误，请核对后重新输入'
  if (![issuer.name, issuer.shortName].includes(card.bankName)) return `该卡不属于${card.bankName}`
  const own = cardsOf(user).find(({ number }) => number === card.number)
  if (!own) return `银行卡持卡人与${identityOf(user).realName}不一致`
  return own.phone === card.phone ? undefined : '银行预留手机号与银行卡不匹配'
}
