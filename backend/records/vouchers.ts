import { day, dayText } from '../dates'

export type VoucherKind = 'lunvar' | 'promotion'
export const voucherKinds: VoucherKind[] = ['lunvar', 'promotion']

/** A change of a user's pick-up vouchers. */
export interface VoucherEntry {
  kind: VoucherKind
  /** In fen: positive when received, negative when spent. */
  amount: number
  /** The shop that issued the vouchers; missing for the mall's own. */
  shopId?: string
  orderNumber: string
  goodsName: string
  at: number
}

type Reason = Omit<VoucherEntry, 'kind' | 'amount' | 'at'> & { at?: number }
export type Vouchers = ReturnType<typeof createVouchers>

/** Earlier purchases for which users received vouchers, each with its share of the total. */
const gifts = [
  { part: 0.08, days: 70, shopId: '501', goodsName: '烟台红富士苹果' },
  { part: 0.3, days: 45, shopId: '507', goodsName: '明前龙井' },
  { part: 0.5, days: 20, shopId: '514', goodsName: '云感缓震跑鞋' },
  { days: 0, goodsName: '会员购物礼' },
]

const sum = (entries: VoucherEntry[]) => entries.reduce((total, { amount }) => total + amount, 0)

/** Sums up entries by the shop that issued the vouchers. */
export const byGiver = (entries: VoucherEntry[]) =>
  [...new Set(entries.map(({ shopId }) => shopId))].map((shopId) => ({
    shopId,
    amount: sum(entries.filter((entry) => entry.shopId === shopId)),
  }))

/** A user's pick-up vouchers of both kinds. All pages derive their figures from these entries. */
export function createVouchers(given: Record<VoucherKind, number> = { lunvar: 0, promotion: 0 }) {
  const entries: VoucherEntry[] = []
  const of = (kind: VoucherKind) => entries.filter((entry) => entry.kind === kind)

  function add(kind: VoucherKind, amount: number, { at = Date.now(), ...reason }: Reason) {
    if (amount) entries.push({ kind, amount, at, ...reason })
  }

  for (const kind of voucherKinds.filter((each) => given[each])) {
    let left = given[kind]
    for (const { part, days, ...gift } of gifts) {
      const [at, amount] = [Date.now() - days * day, part ? Math.round(given[kind] * part) : left]
      add(kind, amount, { ...gift, at, orderNumber: `${dayText(at).replaceAll('-', '')}6000${days}` })
      left -= amount
    }
  }

  return {
    get lunvar() {
      return sum(of('lunvar'))
    },
    get promotion() {
      return sum(of('promotion'))
    },
    /** Newest first. */
    of: (kind: VoucherKind) => of(kind).toSorted((a, b) => b.at - a.at),
    receive: add,
    /** Spends the vouchers of one issuer after the other. */
    spend(kind: VoucherKind, amount: number, reason: Reason) {
      for (const { shopId, amount: left } of byGiver(of(kind))) {
        const part = Math.min(left, amount)
        add(kind, -part, { ...reason, shopId })
        amount -= part
      }
    },
    /** Returns the vouchers spent on an order, or a part of them, to their issuers' balances. */
    giveBack(kind: VoucherKind, amount: number, reason: Reason) {
      const ofOrder = of(kind).filter(({ orderNumber }) => orderNumber === reason.orderNumber)
      for (const { shopId, amount: taken } of byGiver(ofOrder)) {
        const part = Math.max(0, Math.min(-taken, amount))
        add(kind, part, { ...reason, shopId })
        amount -= part
      }
    },
  }
}
