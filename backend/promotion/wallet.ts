/*
 * Serves the goods wallet of a market account over HTTP: balances, entry lists, transfers to the
 * bank, requests to cancel them, and the company account and bank lookups around them. Amounts
 * from requests pass through fenOf and are compared and summed as numbers; yuan turns them into
 * text only in the answer. A transfer passes the field checks, byPassword and transferOut, which
 * books it as a withdrawal. A later request to cancel only sets takingBack on that withdrawal, and
 * it stays 'asked' until decideTakingBack settles it.
 */
import type {
  CompanyAccountForm,
  CompanyAccountRequirement,
  GoodsBalanceEntry,
  MarketBank,
  MarketBalance,
  TransferOut,
  TransferOutRecord,
} from '../../src/common/api/promotionWallet'
import { accepts, count, id, matches, money, oneOf, optional, text, unused } from '../accepts'
import { dayText, timeText } from '../dates'
import { fenOf, yuan } from '../money'
import { banks } from '../records/banks'
import { decide, type Entry, type Withdrawal } from '../records/book'
import { identityOf } from '../records/identities'
import { form, listPage, ok, promotion, refuse, rowsPage, type Call, type Middleware } from '../servers'
import type { Account } from './accounts'
import { sendCode } from '../textMessages'
import { own } from './calls'
import type { Enterprise } from './enterprises'
import { marketOf } from './marketOf'
import { purseOf } from './records'

/** Goods money of the market's accounts, and its transfer to their bank. */

const entriesOf = (c: Call, owner: Account) => marketOf(c.var.world).entriesOf(owner)
const isWithdrawal = ({ entry }: { entry: Entry }) => entry.kind === 'withdrawal'

own('/api/trade/selectWalletInfo', (c, owner) => {
  const { enterprises, moneyOf } = marketOf(c.var.world)
  // The leading undefined stands for the owner's balance outside any enterprise, so the total
  // covers that purse as well as one per enterprise.
  const all = [undefined, ...enterprises].reduce((sum, enterprise) => sum + moneyOf(owner, enterprise), 0)
  return ok(c, { money: yuan(all), pvWallet: yuan(moneyOf(owner)) })
})

/** Describes an entry. Failed withdrawals are not listed. */
function entryText(entry: Entry, enterprise?: Enterprise) {
  // Stays undefined for an entry without a purchase. Unless it is a withdrawal, such an entry is
  // described below as incoming money.
  const goods = entry.purchase?.listing.goods
  if (entry.kind === 'withdrawal') return enterprise ? `${enterprise.shop.name} 货款转出` : '货款转出'
  if (!goods) return `${enterprise?.shop.name ?? '平台账户'} 汇款到账`
  // The assertion holds because goods was reached through entry.purchase. A sale of two pieces
  // reads "售出", the goods' name and "×2".
  return `${entry.kind === 'sale' ? '售出' : '购买'} ${goods.of.name} ×${entry.purchase!.count}`
}
/**
 * The kind is tested first because only a withdrawal may be cast to read its state. transferState
 * reports 2 and 3 as 102 too, so these three values mean the same to the client.
 */
const hasFailed = (entry: Entry) =>
  entry.kind === 'withdrawal' && [2, 3, 102].includes((entry as Withdrawal).state)

own('/api/pvshop/queryWallDetailsAll', (c, owner) => {
  const { pageNum, pageSize } = form(c)
  // Failed withdrawals are dropped before listPage cuts the page; filtering afterwards would leave
  // pages with gaps.
  const rows = entriesOf(c, owner)
    .filter(({ entry }) => !hasFailed(entry))
    .map(({ entry, enterprise }): GoodsBalanceEntry => ({
      shopName: entryText(entry, enterprise),
      create_time: timeText(entry.at),
      totalAmount: yuan(entry.amount),
    }))
  return ok(c, listPage(rows, pageNum, pageSize))
})

own('/api/pvshop/queryShopList', (c, owner) => {
  const { enterprises, moneyOf } = marketOf(c.var.world)
  // An enterprise with a zero balance yields an empty array, which flatMap removes. The platform's
  // own balance is put in front of the result and is listed even when it is zero.
  const purses: MarketBalance[] = enterprises.flatMap((enterprise) => {
    const money = moneyOf(owner, enterprise)
    const { id, shop } = enterprise
    return money
      ? [{ shopId: id, shopName: shop.name, shopImageUrl: shop.logo, walletShop: yuan(money), isShop: true }]
      : []
  })
  return ok(c, [{ shopName: '平台', walletShop: yuan(moneyOf(owner)) }, ...purses])
})

/**
 * In fen, like the two limits below: 100_00 is 100 yuan.
 */
const minTransfer = 100_00
/** From this amount on, per transfer or month, money must go to a company's account. */
const [muchAtOnce, muchInAMonth] = [100_000_00, 300_000_00]

/**
 * Returns the first unmet condition, or undefined when the transfer may go on. The advance query
 * and transferOut share it, so both give the same reason for the same account and amount.
 */
function transferComplaint({ verified, password, card }: Account, amount: number) {
  if (!verified) return '请先完成个人认证'
  if (!password) return '请设置管理密码'
  if (!card) return '请先绑定银行卡'
  return amount >= minTransfer ? undefined : '单笔转出不能少于100元'
}

// Lets the client learn of a complaint before it asks for the password. Nothing is booked here,
// and transferOut runs the same check again.
own('/api/login/insertOutGoldenQuery', (c, owner) => {
  const complaint = transferComplaint(owner, fenOf(form(c).moneyNum))
  return complaint ? refuse(c, complaint) : ok(c)
})

own('/api/publicAccountInformation/isOpenPublicAccount', (c, owner) => {
  const amount = fenOf(form(c).money)
  const month = dayText(Date.now()).slice(0, 7)
  // Withdrawals are booked with negative amounts, so subtracting them gives a positive sum for the
  // current month. With 250,000 yuan already transferred, a further 60,000 makes 310,000 and
  // exceeds the monthly limit of 300,000, though it is below the single limit. Failed withdrawals
  // do not use up the limit.
  const before = entriesOf(c, owner)
    .filter(
      (each) => isWithdrawal(each) && !hasFailed(each.entry) && timeText(each.entry.at).startsWith(month),
    )
    .reduce((sum, { entry }) => sum - entry.amount, 0)
  return ok<CompanyAccountRequirement>(c, {
    isSinglePenTen: amount > muchAtOnce,
    isExceedingTheLimit: before + amount > muchInAMonth,
    isOpenPublicAccount: Boolean(owner.companyAccount),
  })
})

/** Also checks retries of requests that have already succeeded. */
const byPassword: Middleware = async (c, next) => {
  // An account without a password is let through here; transferComplaint then refuses it with the
  // request to set one.
  const { password } = marketOf(c.var.world).accounts.of(c.var.user)
  if (password && form<TransferOut>(c).securityPwd !== password) return refuse(c, '管理密码错误')
  await next()
}

function transferOut(c: Call, owner: Account) {
  const { moneyNum, type, shopId } = form<TransferOut>(c)
  const { enterprises } = marketOf(c.var.world)
  // Only type '3' looks for an enterprise. Type '2' leaves it undefined, which selects the owner's
  // platform purse in purseOf.
  const enterprise = enterprises.find(({ id }) => type === '3' && id === shopId)
  if (type === '3' && !enterprise) return refuse(c, '商户不存在')
  const { book } = c.var.world
  const amount = fenOf(moneyNum)
  const complaint = transferComplaint(owner, amount)
  if (complaint) return refuse(c, complaint)
  // The book answers with a text when it declines the withdrawal, and that text goes to the client
  // as the reason.
  const withdrawal = book.withdraw({ owner: purseOf(owner, enterprise), wallet: 'market', amount })
  return typeof withdrawal === 'string' ? refuse(c, withdrawal) : ok(c, null, '转出成功')
}
/**
 * The pattern also lets through fewer than six digits, so a password that is too short is judged
 * by byPassword.
 */
const transferFields = accepts<TransferOut & { userId: string }>({
  userId: id,
  moneyNum: money,
  securityPwd: matches(/^\d{0,6}$/),
  type: oneOf('2', '3'),
  shopId: optional(id),
})
own('/api/login/insertOutGolden', transferFields, byPassword, transferOut)

/** The market's own codes for the state of a withdrawal. */
function transferState({ state, takingBack }: Withdrawal) {
  // The order matters: a granted request wins over any state, and an open or refused one hides the
  // plain state only while that is -1, or not above 0. For example, state 0 gives 108 after a
  // refusal but 2 without a request, and a refused request in state 1 gives 1.
  if (takingBack === 'granted') return 107
  if (state === -1 && takingBack === 'asked') return 103
  if (state <= 0 && takingBack === 'refused') return 108
  if (state === 0) return 2
  return state === 2 || state === 3 ? 102 : state
}

own('/api/pvshop/queryWallDetails ', unused({ types: oneOf(4) }), (c, owner) => {
  const { pageNum, pageSize } = form(c)
  // Unlike the list of all entries, this one keeps failed withdrawals, so that their state can be
  // shown.
  const page = listPage(entriesOf(c, owner).filter(isWithdrawal), pageNum, pageSize)
  const list = page.list.map(({ entry, enterprise }): TransferOutRecord => ({
    oderId: entry.id,
    shopName: enterprise?.shop.name,
    paymentState: transferState(entry as Withdrawal),
    createTime: timeText(entry.at),
    totaAmount: yuan(-entry.amount),
  }))
  return ok(c, { ...page, list })
})

own('/api/order/apply-cancel', accepts<{ oderId: string }>({ oderId: id }), (c, owner) => {
  // Only the owner's entries are searched, so any other id is answered as not found.
  const found = entriesOf(c, owner).find((each) => isWithdrawal(each) && each.entry.id === form(c).oderId)
  const withdrawal = found?.entry as Withdrawal | undefined
  if (!withdrawal) return refuse(c, '转出记录不存在')
  // Repeating the request succeeds without effect. This also holds after a decision, so a refused
  // request is not opened again.
  if (withdrawal.takingBack) return ok(c)
  if (withdrawal.state !== -1) return refuse(c, '该笔申请已处理，无法取消')
  withdrawal.takingBack = 'asked'
  return ok(c)
})

/** Decides on all requests to cancel a withdrawal. */
export function decideTakingBack(
  owners: Account[],
  enterprises: Enterprise[],
  all: Withdrawal[],
  granted: boolean,
) {
  // One purse for each owner and enterprise, plus each owner's platform purse. The includes test
  // below compares by identity, so purseOf must give the same value for the same pair each time.
  const purses = owners.flatMap((owner) =>
    [undefined, ...enterprises].map((enterprise) => purseOf(owner, enterprise)),
  )
  const open = all.filter((each) => purses.includes(each.owner) && each.takingBack === 'asked')
  for (const withdrawal of open) {
    // A grant counts only if decide accepts the change to 102; otherwise the request ends as
    // refused. Either way it is no longer 'asked' and is not picked up again.
    withdrawal.takingBack = granted && decide(withdrawal, 102) ? 'granted' : 'refused'
  }
  return open.length
}

const companyAccountFields = accepts<CompanyAccountForm & { userId: string }>({
  userId: id,
  enterpriseName: text,
  corporateSocialCode: text,
  address: text,
  fullFacePhoto: text,
  backFacePhoto: text,
  handFacePhoto: text,
  realName: text,
  cardId: text,
  businessLicense: text,
  affiliatedBank: text,
  affiliatedBankBranch: text,
  bankAccountName: text,
  bankCardCode: text,
  phone: text,
  code: text,
})

own('/api/publicAccountInformation/openPublicAccount', companyAccountFields, (c, owner) => {
  const request = form<CompanyAccountForm>(c)
  const { smsCodes } = c.var.world
  const {
    enterpriseName = '',
    bankAccountName = '',
    affiliatedBank = '',
    bankCardCode = '',
    phone = '',
  } = request
  // Comes before the other checks so that a retry succeeds although its text message code is
  // already spent. The default '' keeps a missing number from equalling a missing account.
  if (owner.companyAccount?.number === bankCardCode) return ok(c)
  const isMissing = Object.values(request).some((field) => field === '')
  if (isMissing || !/^\d{8,30}$/.test(bankCardCode)) return refuse(c, '请填写完整的公户信息')
  if (enterpriseName !== bankAccountName) return refuse(c, '银行账户名称与企业名称不一致')
  const complaint = smsCodes.complaint(phone, request.code)
  if (complaint) return refuse(c, complaint)
  // The code is spent only after every check has passed, so a mistake in the form does not cost
  // the user a new code.
  smsCodes.spend(phone)
  owner.companyAccount = { enterpriseName, bankName: affiliatedBank, number: bankCardCode }
  return ok(c)
})

promotion.post('/api/common/sfzImg', unused({ cardType: oneOf('face') }), (c) => {
  // Uploads are looked up by the last segment of the URL: "/files/a.png" gives "a.png". An unknown
  // picture is still answered with ok, and the failure is in the success field.
  const name = form(c).url?.split('/').at(-1) ?? ''
  const { uploads, users } = c.var.world
  if (!uploads.has(name)) return ok(c, { success: '失败' })
  // The stand-in reads the same card from every picture.
  const { realName, idNumber } = identityOf(users.all[3]!)
  return ok(c, { success: JSON.stringify({ num: idNumber, name: realName }) })
})

/** The number of pages that the last response has reported. */
const totalPage = count

own('/api/xmPay/bankListPage', unused({ target: matches(/^$/), totalPage }), (c) => {
  const { keyword = '', pageNo, pageSize } = form(c)
  // The keyword may occur in the full or the short name; an empty one matches every bank.
  const found = banks
    .filter(({ name, shortName }) => (name + shortName).includes(keyword))
    .map(({ name, code }): MarketBank => ({ bankName: name, bankCode: code }))
  return ok(c, rowsPage(found, pageNo, pageSize))
})

const branches = ['营业部', '湖滨支行', '解放路支行', '高新支行', '城东支行', '火车站支行', '开发区支行']
const cities = ['杭州', '上海', '宁波', '南京', '成都']

own('/api/xmPay/bankInfoListPage', unused({ totalPage }), (c) => {
  const { keyword = '', target = '', pageNo, pageSize } = form(c)
  const bank = banks.findIndex(({ name }) => name === target)
  // Numbers are assigned before the filter, so a branch keeps its number whatever the keyword. For
  // the bank at index 1, 上海 (1) and 解放路支行 (2) give place 1 × 7 + 2 = 9 and the number
  // 113300000009. An unknown target has index -1 and leaves the list empty.
  const found = cities
    .flatMap((city) => branches.map((branch) => `${target}${city}${branch}`))
    .map((bankName, place): MarketBank => ({
      bankName,
      unionBankNo: `1${bank}33${String(place).padStart(8, '0')}`,
    }))
    .filter(({ bankName }) => bank >= 0 && bankName.includes(keyword))
  return ok(c, rowsPage(found, pageNo, pageSize))
})

promotion.post('/api/common/sms/pwd', unused({ country_code: oneOf(86), type: optional(oneOf(0)) }), (c) => {
  // The phone number arrives encrypted, so its format can be checked only after opening it.
  const phone = c.var.cipher.open(form(c).phone ?? '')
  if (!/^1\d{10}$/.test(phone)) return refuse(c, '手机号格式有误')
  return sendCode(c, phone) ? ok(c, null, '短信发送成功！') : refuse(c, '发送过于频繁，请稍后再试')
})
