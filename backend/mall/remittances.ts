import type {
  LegacyRemittance,
  NewRemittance,
  ReceivingAccount,
  Remittance as RemittanceRow,
} from '../../src/common/api/remittances'
import { accepts, dateTime, id, money, oneOf, phone, record, text, unused } from '../accepts'
import { day, timeText } from '../dates'
import { fenOf, yuan } from '../money'
import { supplyKind } from '../records/catalogue/goods'
import type { Remittance } from '../records/remittances'
import {
  type Call,
  form,
  json,
  listPage,
  mall,
  ok,
  ownUser,
  once,
  recordsPage,
  refuse,
  signedIn,
} from '../servers'
import { storeOf } from './ordering'

/** Goods money that stores pay by bank transfer outside the app. */

const onlyStores = '仅加盟店可以支付货款'

/** A link can name any shop, but money may only go to suppliers. */
function supplierNamed({ var: { world } }: Call, id: string | undefined) {
  const supplies = world.goods.all.some((goods) => goods.shopId === id && supplyKind(goods))
  return supplies ? world.shops.byId(id) : undefined
}

mall.post('/api/mobile/pay/bank/supplier', json, signedIn, (c) => {
  if (!storeOf(c)) return refuse(c, onlyStores)
  const supplier = supplierNamed(c, form(c).shopId)
  if (!supplier) return refuse(c, '供应商不存在')
  return ok(
    c,
    c.var.cipher.seal({
      accountName: supplier.companyName,
      accountNo: `621700${supplier.id.padStart(13, '0')}`,
      accountBank: '中国建设银行杭州湖滨支行',
      bankNo: '105331000016',
    } satisfies ReceivingAccount),
  )
})

function complaint(c: Call, time: string, name: string, amount: string, vouchers: string[]) {
  if (!storeOf(c)) return onlyStores
  if (!supplierNamed(c, form<NewRemittance>(c).supplierId)) return '供应商不存在'
  if (!vouchers.length || vouchers.length > 9) return '请上传1至9张凭证图片'
  // The phone may be in another time zone.
  if (!/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/.test(time) || time > timeText(Date.now() + day))
    return '支付时间有误'
  if (!name.trim()) return '请输入打款人姓名'
  return /^\d+(\.\d\d?)?$/.test(amount) && Number(amount) > 0 ? undefined : '打款金额有误'
}

const remittanceFields = accepts<NewRemittance>({
  platformType: oneOf(3),
  remittanceAccount: record<NewRemittance['remittanceAccount']>({
    time: dateTime,
    name: text,
    amount: money,
  }),
  remittanceProceedsAccount: record<NewRemittance['remittanceProceedsAccount']>({
    amount: money,
    userId: id,
    phone,
  }),
  voucher: text,
  supplierId: id,
})

mall.post('/api/supplier/remittance/recharge', json, signedIn, remittanceFields, once, (c) => {
  const { remittanceAccount, voucher = '', supplierId } = form<NewRemittance>(c)
  const { time = '', name = '', amount = '' } = remittanceAccount ?? {}
  const vouchers = voucher.split(',').filter(Boolean)
  const wrong = complaint(c, time, name, String(amount), vouchers)
  if (wrong) return refuse(c, wrong)
  const submitted = c.var.world.remittances.submit({
    shopId: storeOf(c)!.id,
    supplierId,
    paidAt: time,
    payer: name.trim(),
    amount: fenOf(amount),
    vouchers,
  })
  return typeof submitted === 'string' ? refuse(c, submitted) : ok(c, null, '提交成功，请等待审核')
})

const codes: Record<Remittance['state'], number> = { open: 0, refused: 1, accepted: 2, checked: 3, void: 7 }
/** The older list has fewer states. */
const formerCodes: typeof codes = { open: 0, checked: 0, accepted: 1, refused: 4, void: 4 }
/** States shown on each tab, by its code. */
const tabs: Record<number, number[]> = { 0: [0, 3], 1: [1, 7], 2: [2] }

const ofStore = (c: Call, hasSupplier: boolean) => {
  const store = storeOf(c)
  return c.var.world.remittances.all.filter(
    ({ shopId, supplierId }) => shopId === store?.id && Boolean(supplierId) === hasSupplier,
  )
}

mall.post(
  '/api/common/remittance/listPage',
  json,
  signedIn,
  ownUser('userId'),
  unused({ platformType: oneOf(3) }),
  (c) => {
    const { status, pageNo, pageSize } = form(c)
    const shown = tabs[Number(status)] ?? []
    const rows = ofStore(c, true).flatMap((remittance): RemittanceRow[] => {
      const { id, state, at, supplierId } = remittance
      if (!shown.includes(codes[state])) return []
      return [
        {
          id,
          status: codes[state],
          reason: remittance.reason,
          uploadTime: timeText(at),
          rechargeTime: remittance.paidAt,
          supplierId,
          shopName: c.var.world.shops.byId(supplierId)?.name,
          // The format of the bank's own file.
          bankSerialNumber: `${id},`,
          payerName: remittance.payer,
          amount: yuan(remittance.amount),
          voucher: remittance.vouchers.join(),
        },
      ]
    })
    return ok(c, listPage(rows, pageNo, pageSize))
  },
)

mall.post('/api/OmryPaymentRecharge/page', json, signedIn, (c) => {
  const { status, pageNo, pageSize } = form(c)
  const rows = ofStore(c, false)
    .filter(({ state }) => formerCodes[state] === Number(status))
    .map(({ id, state, reason, at, paidAt, vouchers }): LegacyRemittance => ({
      id,
      status: formerCodes[state],
      remark: reason,
      uploadTime: timeText(at),
      rechargeTime: paidAt,
      remittanceNo: id,
      certify: vouchers.join(),
    }))
  return ok(c, recordsPage(rows, pageNo, pageSize))
})
