import type {
  MarketRemittance,
  MarketRemittanceRecord,
  PayeeAccount,
} from '../../src/common/api/promotionWallet'
import { accepts, dateTime, id, money, optional, text } from '../accepts'
import { day, timeText } from '../dates'
import { fenOf, yuan } from '../money'
import type { Remittance } from '../records/remittances'
import { form, listPage, ok, refuse, type Call } from '../servers'
import { own } from './calls'
import { marketOf } from './marketOf'

/** Bank transfers of goods money to an enterprise, reported by the user. */

const enterpriseOf = (c: Call) =>
  marketOf(c.var.world).enterprises.find(({ id }) => id === String(form(c).shopId))

own('/api/pvshop/queryInfo', (c) => {
  const enterprise = enterpriseOf(c)
  if (!enterprise) return refuse(c, '商户不存在')
  const { shop, id, goods } = enterprise
  return ok<PayeeAccount>(c, {
    accountName: shop.companyName,
    bankNumber: `62170088${id.padStart(11, '0')}`,
    bankName: `中国建设银行${shop.city.replace('市', '')}开发区支行`,
    bankNo: '105331000016',
    productName: goods[0]?.of.name,
    shopId: id,
    shopName: shop.name,
  })
})

function complaint({ voucher = '', time = '', name = '', amount = '' }: Partial<MarketRemittance>) {
  const vouchers = voucher.split(',').filter(Boolean).length
  if (!vouchers || vouchers > 10) return '请上传1至10张凭证图片'
  // The phone may be in another time zone.
  if (!/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/.test(time) || time > timeText(Date.now() + day))
    return '支付时间有误'
  if (!name.trim()) return '请输入打款人姓名'
  return /^\d+(\.\d\d?)?$/.test(amount) && Number(amount) > 0 ? undefined : '打款金额有误'
}

/** The user may know the account when the app could not load it. */
const reportFields = accepts<MarketRemittance & { userId: string }>({
  userId: id,
  name: text,
  time: dateTime,
  amount: money,
  voucher: text,
  accountName: optional(text),
  bankNumber: optional(id),
  bankName: optional(text),
  productId: text,
  productName: optional(text),
  shopId: id,
  shopName: optional(text),
})

own('/api/login/recharge', reportFields, (c, owner) => {
  const report = form<MarketRemittance>(c)
  const enterprise = enterpriseOf(c)
  if (!enterprise) return refuse(c, '商户不存在')
  const wrong = complaint(report)
  if (wrong) return refuse(c, wrong)
  const submitted = marketOf(c.var.world).remittances.submit({
    shopId: owner.id,
    supplierId: enterprise.id,
    paidAt: report.time!,
    payer: report.name!.trim(),
    amount: fenOf(report.amount),
    vouchers: report.voucher!.split(','),
  })
  return typeof submitted === 'string' ? refuse(c, submitted) : ok(c, null, '提交成功')
})

/** Codes of the market: in review, refused and so on. */
const codes: Record<Remittance['state'], number> = { open: 3, checked: 3, accepted: 4, refused: 1, void: 7 }

own('/api/login/listPage', (c, owner) => {
  const { pageNo, pageSize } = form(c)
  const { remittances, enterprises } = marketOf(c.var.world)
  const rows = remittances.all
    .filter(({ shopId }) => shopId === owner.id)
    .map(({ payer, amount, supplierId, at, state, reason }): MarketRemittanceRecord => ({
      name: payer,
      amount: yuan(amount),
      shopName: enterprises.find(({ id }) => id === supplierId)?.shop.name,
      time: timeText(at).replace(' ', 'T'),
      status: codes[state],
      reason,
    }))
  return ok(c, listPage(rows, pageNo, pageSize))
})
