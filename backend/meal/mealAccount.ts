import type { PayoutCard } from '../../src/common/api/bankCards'
import type {
  MealRecord,
  MealShopBalance,
  MealSums,
  MealTransfer,
  MealTransferRecord,
  MealWithdrawal,
  MealWithdrawalRequest,
} from '../../src/common/api/mealAccount'
import { accepts, dateTime, id, matches, money, oneOf, optional, phone, text, unused } from '../accepts'
import { timeText } from '../dates'
import { fenOf, yuanNumber } from '../money'
import { isWithdrawal, type Entry, type WithdrawalState } from '../records/book'
import { form, meal, mealSignedIn, ok, once, recordsPage, refuse, type Call } from '../servers'
import { sendCode } from '../textMessages'
import { mealsOf } from './mealsOf'
import { accountOf, restaurantOfAccount, type MealWallet } from './records'
import { restaurantOf, restaurants } from './restaurants'

/** A user's balances at restaurants, and withdrawals. */

meal.post('/uAccountAmount/1', mealSignedIn, (c) => {
  const { balance } = mealsOf(c.var.world)
  const sum = (wallet: MealWallet) =>
    restaurants.reduce((total, restaurant) => total + balance(c.var.user, restaurant, wallet), 0)
  const [income, stored] = [sum('mealIncome'), sum('mealStored')]
  return ok(c, {
    accountAllAmount: yuanNumber(income + stored),
    paymentAllAmount: yuanNumber(income),
    depositAllAmount: yuanNumber(stored),
    paymentAllPoints: yuanNumber(sum('mealPoints')),
  } satisfies MealSums)
})

/** The servers' codes for kinds of entries. */
const types: Partial<Record<string, string>> = {
  'mealIncome sold': 'GET_INCOME',
  'mealIncome transfer': 'GET_INCOME',
  'mealIncome coupons': 'BUY_MEAL_COUPON',
  'mealIncome withdrawal': 'WITHDRAW',
  'mealIncome revoked': 'REVOCATION',
  'mealStored deposit': 'RECHARGE',
  'mealStored bill': 'PAYMENT',
  'mealPoints bill': 'BUY_ORDER_CONSUME',
  'mealPoints sold': 'GET_POINTS_TRANSFER',
  'mealPoints shared': 'GET_POINTS_SHARE',
}
const typeOf = ({ wallet, kind }: Entry) => types[`${wallet} ${kind}`] ?? kind

const record = (entry: Entry): MealRecord => ({
  id: entry.id,
  shopName: restaurantOfAccount(entry.owner)?.name ?? '',
  type: typeOf(entry),
  [entry.wallet === 'mealPoints' ? 'points' : 'amount']: yuanNumber(entry.amount),
  createdTime: `${timeText(entry.at)}.000`,
})

function entries(path: string, wallet: MealWallet, wanted: (type: string, c: Call) => boolean) {
  meal.post(path, mealSignedIn, (c) => {
    const rows = mealsOf(c.var.world)
      .entriesOf(c.var.user, wallet)
      // Withdrawals that failed are not listed as spending.
      .filter((entry) => !isWithdrawal(entry) || !entry.endedAt || entry.state === 1)
      .filter((entry) => wanted(typeOf(entry), c))
      .map(record)
    return ok(c, recordsPage(rows, form(c).pageNo, form(c).pageSize))
  })
}
entries('/pagePaymentDetail/1', 'mealIncome', () => true)
entries('/pageDepositAmountDetail/1', 'mealStored', (type, c) => type === form(c).type)
entries(
  '/pageMealCouponDetail/1',
  'mealPoints',
  (type, c) => (type === 'BUY_ORDER_CONSUME') === (Number(form(c).type) === 0),
)

const states: Partial<Record<WithdrawalState, string>> = {
  [-1]: 'REVIEW',
  0: 'AWAIT_SETTLE',
  1: 'HAS_SETTLE',
  106: 'POSTPONE_SETTLE',
}

meal.post('/pageUCanWithdrawAmount/1', mealSignedIn, (c) => {
  const rows = mealsOf(c.var.world)
    .entriesOf(c.var.user, 'mealIncome')
    .filter(isWithdrawal)
    .map(({ id, owner, state, at, endedAt, reason, amount }): MealWithdrawal => ({
      id,
      shopName: restaurantOfAccount(owner)?.name ?? '',
      status: states[state] ?? 'REFUSE',
      createdTime: `${timeText(at)}.000`,
      updatedTime: timeText(endedAt),
      remark: reason,
      withdrawPaymentAmount: yuanNumber(-amount),
    }))
  return ok(c, recordsPage(rows, form(c).pageNo, form(c).pageSize))
})

meal.post('/pageCanWithdrawAmount/1', mealSignedIn, (c) => {
  const { balance } = mealsOf(c.var.world)
  const rows = restaurants
    .map((restaurant): MealShopBalance => ({
      id: restaurant.id,
      shopId: restaurant.id,
      shopName: restaurant.name,
      paymentAmount: yuanNumber(balance(c.var.user, restaurant, 'mealIncome')),
      depositAmount: yuanNumber(balance(c.var.user, restaurant, 'mealStored')),
    }))
    .filter(({ paymentAmount, depositAmount }) => Number(paymentAmount) || Number(depositAmount))
    .sort((a, b) => Number(b.paymentAmount) - Number(a.paymentAmount))
  return ok(c, recordsPage(rows, form(c).pageNo, form(c).pageSize))
})

const minWithdrawal = 10_000

/** A payment password or an SMS code. */
const digits = matches(/^\d{6}$/)

const withdrawalFields = accepts<MealWithdrawalRequest>({
  securityPassword: digits,
  withdrawPaymentAmount: money,
  incomeBankName: text,
  incomeBankCard: id,
  shopId: id,
  shopName: text,
  idCardNo: id,
  realName: text,
  branch: text,
})

meal.post('/uCanWithdrawAmountCommit/1', mealSignedIn, withdrawalFields, once, (c) => {
  const request = form<MealWithdrawalRequest>(c)
  const meals = mealsOf(c.var.world)
  const restaurant = restaurantOf(request.shopId)
  const amount = fenOf(request.withdrawPaymentAmount)
  if (!restaurant) return refuse(c, '店铺不存在')
  const owner = accountOf(c.var.user, restaurant)
  if (meals.cards.get(c.var.user)?.bankCardNo !== request.incomeBankCard) return refuse(c, '请先绑定银行卡')
  if (!(amount >= minWithdrawal)) return refuse(c, '最低提取货款金额￥100')
  const complaint = meals.passwords.complaint(c.var.user, (digits) => digits === request.securityPassword)
  if (complaint) return refuse(c, complaint)
  const made = c.var.world.book.withdraw({ owner, wallet: 'mealIncome', amount })
  return typeof made === 'string' ? refuse(c, made) : ok(c)
})

meal.post('/getSecurePassword/1', mealSignedIn, (c) =>
  ok(c, { payPwdFlag: mealsOf(c.var.world).passwords.has(c.var.user) }),
)

const passwordCode = unused({ type: oneOf('SET_PASSWORD') })
meal.post('/sendSms/1', mealSignedIn, passwordCode, (c) => {
  const { phone } = c.var.user
  if (form(c).phone !== phone) return refuse(c, '手机号与登录账号不一致')
  return sendCode(c, phone) ? ok(c, null, '验证码已发送') : refuse(c, '验证码发送过于频繁')
})

const passwordFields = accepts<Record<'payPwd' | 'payPwdSure' | 'phone' | 'code' | 'type', string>>({
  payPwd: digits,
  payPwdSure: digits,
  phone,
  code: digits,
  type: oneOf('SET_PASSWORD'),
})

meal.post('/setSecurePassword/1', mealSignedIn, passwordFields, (c) => {
  const { payPwd = '', payPwdSure, phone = '', code } = form(c)
  const { smsCodes } = c.var.world
  if (phone !== c.var.user.phone) return refuse(c, '手机号与登录账号不一致')
  if (!/^\d{6}$/.test(payPwd) || payPwd !== payPwdSure) return refuse(c, '请设置六位密码')
  const complaint = smsCodes.complaint(phone, code)
  if (complaint) return refuse(c, complaint)
  smsCodes.spend(phone)
  mealsOf(c.var.world).passwords.set(c.var.user, payPwd)
  return ok(c)
})

meal.post('/queryUserBankCardInfo/1', mealSignedIn, (c) =>
  ok(c, mealsOf(c.var.world).cards.get(c.var.user) ?? null),
)

const cardFields = accepts<PayoutCard & { payPwd: string }>({
  realName: text,
  idCardNo: text,
  branch: text,
  bank: text,
  bankCardNo: text,
  reservePhone: text,
  payPwd: digits,
})

meal.post('/userBankBind/1', mealSignedIn, cardFields, (c) => {
  const { payPwd, ...card } = form<PayoutCard & { payPwd: string }>(c)
  const { realName = '', idCardNo = '', branch = '', bank = '', bankCardNo = '', reservePhone = '' } = card
  const meals = mealsOf(c.var.world)
  const bound: PayoutCard = { realName, idCardNo, branch, bank, bankCardNo, reservePhone }
  if (Object.values(bound).some((each) => !each.trim())) return refuse(c, '请填写完整的银行卡信息')
  if (!/^\d{12,20}$/.test(bankCardNo)) return refuse(c, '银行卡号不正确')
  if (!/^\d{17}[\dX]$/i.test(idCardNo)) return refuse(c, '身份证号码不正确')
  const complaint = meals.passwords.complaint(c.var.user, (digits) => digits === payPwd)
  if (complaint) return refuse(c, complaint)
  meals.cards.set(c.var.user, bound)
  return ok(c)
})

meal.post('/getQiNiuToken/1', mealSignedIn, (c) => {
  const [token, name] = [crypto.randomUUID(), `${crypto.randomUUID()}.png`]
  c.var.world.uploads.set(name, new File([], token))
  return ok(c, { token, key: name })
})

const transferFields = accepts<MealTransfer>({
  incomeBankCard: optional(id),
  shopId: id,
  shopName: optional(text),
  prestorePerson: text,
  prestoreTime: dateTime,
  prestoreAmount: money,
  incomeAmount: money,
  incomeCertify: text,
  buyOrderState: oneOf('BUY_COUPON_ORDER'),
})

meal.post('/urecharge/1', mealSignedIn, transferFields, once, (c) => {
  const request = form<MealTransfer>(c)
  const { transfers, next } = mealsOf(c.var.world)
  const restaurant = restaurantOf(request.shopId)
  const amount = fenOf(request.incomeAmount)
  if (!restaurant) return refuse(c, '店铺不存在')
  if (!request.incomeCertify) return refuse(c, '请上传凭证图片')
  if (!(amount > 0)) return refuse(c, '请填写金额并且汇款金额需大于0')
  transfers.unshift({
    id: next('MT'),
    user: c.var.user,
    restaurant,
    person: request.prestorePerson ?? '',
    amount,
    pictures: request.incomeCertify.split(','),
    createdAt: Date.now(),
    status: 'MIDDLE_REVIEW',
    reason: '',
  })
  return ok(c)
})

meal.post('/appPageURecharge/1', mealSignedIn, (c) => {
  const rows = mealsOf(c.var.world)
    .transfers.filter(({ user }) => user === c.var.user)
    .sort((a, b) => b.createdAt - a.createdAt)
    .map(({ id, status, restaurant, person, amount, createdAt, reason }): MealTransferRecord => ({
      id,
      status,
      shopName: restaurant.name,
      shopLogoUrl: restaurant.logo,
      prestorePerson: person,
      incomeAmount: yuanNumber(amount),
      createdTime: timeText(createdAt),
      [status.startsWith('FINANCE') ? 'financeAuditRemark' : 'middleAuditRemark']: reason,
    }))
  return ok(c, recordsPage(rows, form(c).pageNo, form(c).pageSize))
})
