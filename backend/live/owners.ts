import type { LiveBankCard } from '../../src/common/api/liveIdentity'
import { day } from '../dates'
import { bankComplaint, cardsOf } from '../records/banks'
import { identityOf, isIdentityOf } from '../records/identities'
import { createPayPasswords, payPassword } from '../records/payPasswords'
import { recordsOf } from '../records/recordsOf'
import type { User } from '../records/users'

/** The bank verifies each card and each person at most this often per day. */
const checksPerDay = 4

/** Owners of live accounts: verified identities, bank cards and payment passwords. */
export const ownersOf = recordsOf(({ users }) => {
  // Both have given gifts before, which requires a verified identity.
  const verified = new Set<User>(users.all.filter(({ name }) => name === 'shopper' || name === 'promoter'))
  const cards = new Map<User, LiveBankCard>()
  const passwords = createPayPasswords()
  const checks: { at: number; numbers: string[] }[] = []

  const isCheckedTooOften = (number: string) =>
    checks.filter(({ at, numbers }) => at > Date.now() - day && numbers.includes(number)).length >=
    checksPerDay

  /** Lets the bank verify a card. Returns the reason when it is refused. Each call counts as a verification. */
  function checkCard(user: User, { realName, idCardNo, bankCardNo, bank, reservePhone }: LiveBankCard) {
    const numbers = [idCardNo, bankCardNo]
    if (numbers.some(isCheckedTooOften)) return '同卡或身份证24小时内验证不能超过4次，请明天再试'
    checks.push({ at: Date.now(), numbers })
    if (!isIdentityOf(user, { realName, idNumber: idCardNo })) return '姓名或身份证号码与实名信息不一致'
    return bankComplaint(user, { number: bankCardNo, phone: reservePhone, bankName: bank })
  }

  const merchant = users.byId('1002')
  if (merchant) {
    const [{ bank, number, phone }] = cardsOf(merchant) as [ReturnType<typeof cardsOf>[number]]
    const { realName, idNumber: idCardNo } = identityOf(merchant)
    verified.add(merchant)
    passwords.set(merchant, payPassword)
    cards.set(merchant, {
      id: 'B1002',
      realName,
      idCardNo,
      branch: `${bank.name}栖霞支行`,
      bank: bank.name,
      bankCardNo: number,
      reservePhone: phone,
    })
  }
  return { verified, cards, passwords, checkCard }
})
