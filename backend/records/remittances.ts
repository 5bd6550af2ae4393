import { day, timeText } from '../dates'
import { picture } from '../pictures'

/**
 * A store reports a bank transfer of goods money, with pictures as proof. The mall's staff compares it with the bank
 * statement; only accepted money can be spent. Users of the promotion market remit in the same way.
 */
export interface Remittance {
  id: string
  /** The payer: the store, or an account of the market. */
  shopId: string
  /**
   * The supplier that was paid. Remittances from before suppliers had their own accounts can be spent at all of them.
   */
  supplierId?: string
  at: number
  /** Time of the transfer, as entered by the store. */
  paidAt: string
  payer: string
  amount: number
  /** Addresses of the pictures. */
  vouchers: string[]
  /** "checked" only waits to be booked. */
  state: 'open' | 'checked' | 'accepted' | 'refused' | 'void'
  reason: string
}

type Decision = 'accepted' | 'refused' | 'void'
type NewRemittance = Omit<Remittance, 'id' | 'at' | 'state' | 'reason'> & { at?: number }

const isOpen = ({ state }: Remittance) => state === 'open' || state === 'checked'

/** `book` is called for accepted remittances: only then is the money available. */
export function createRemittances(book: (remittance: Remittance, at: number) => void) {
  const all: Remittance[] = []
  let last = 880_000

  return {
    /** Newest first. */
    all,
    /** Returns the reason when the remittance is refused. */
    submit(input: NewRemittance) {
      const { shopId, supplierId, paidAt, payer, amount } = input
      const isSame = all.some(
        (each) =>
          each.shopId === shopId &&
          (isOpen(each) || each.state === 'accepted') &&
          each.supplierId === supplierId &&
          each.paidAt === paidAt &&
          each.payer === payer &&
          each.amount === amount,
      )
      if (isSame) return '该笔汇款已提交，请勿重复提交'
      const remittance: Remittance = {
        at: Date.now(),
        ...input,
        id: `HK${++last}`,
        state: 'open',
        reason: '',
      }
      all.unshift(remittance)
      return remittance
    },
    /** Each remittance can be decided once. */
    decide(remittance: Remittance, decision: Decision, reason = '', at = Date.now()) {
      if (!isOpen(remittance)) return false
      Object.assign(remittance, { state: decision, reason })
      if (decision === 'accepted') book(remittance, at)
      return true
    },
  }
}
export type Remittances = ReturnType<typeof createRemittances>

/** The franchise store's remittances: days ago, amount in fen, supplier, and result. */
const seeds: [number, number, string | undefined, Remittance['state'], string?][] = [
  [89, 800_000, undefined, 'accepted'],
  [70, 150_000, undefined, 'refused', '凭证与实际到账金额不符，请核对后重新提交'],
  [62, 320_050, '516', 'accepted'],
  [35, 524_360, undefined, 'accepted'],
  [33, 60_000, undefined, 'open'],
  [20, 88_000, '525', 'void', '与前一笔汇款重复，本次提交作废'],
  [12, 126_500, '516', 'refused', '凭证图片模糊，看不清流水号，请重新上传'],
  [9, 45_000, '525', 'refused'],
  [1, 260_000, '516', 'checked'],
  [0.2, 98_000, '525', 'open'],
]

export function seedRemittances({ submit, decide }: Remittances) {
  const now = Date.now()
  for (const [ago, amount, supplierId, state, reason] of seeds) {
    const at = now - ago * day
    const proof = (title: string, emoji: string) => picture.story(title, `¥${amount / 100}`, emoji, 3)
    const remittance = submit({
      shopId: '502',
      supplierId,
      at,
      paidAt: timeText(at - day / 24),
      payer: '苏晚晴',
      amount,
      vouchers: [proof('转账凭证', '1f3e6'), ...(ago > 10 ? [proof('电子回单', '1f9fe')] : [])],
    })
    if (typeof remittance === 'string') throw new Error(`${ago} days ago: ${remittance}`)
    if (state === 'checked') remittance.state = state
    else if (state !== 'open') decide(remittance, state, reason, at + day)
  }
}
