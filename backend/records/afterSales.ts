import { refund, type Order, type OrderLine, type OrderState, type ShopOrder } from './order'
import type { User } from './users'

/**
 * What a buyer wants back of a shop's order, or of some of its lines.
 *
 * 0 to be examined by the shop, 1 refused there and 3 taken to the mall; 4 goods to be sent back, 5 on their way,
 * 7 refused when they came and 8 taken to the mall; 6 money on its way; 10 cancelled, 11 closed, 12 refunded.
 */
export type AfterSaleState = 0 | 1 | 3 | 4 | 5 | 6 | 7 | 8 | 10 | 11 | 12

export interface AfterSale {
  number: string
  order: Order
  shop: ShopOrder
  lines: OrderLine[]
  /** The goods go back; else only the money does. */
  returns: boolean
  state: AfterSaleState
  /** Where the shop's order stood before. */
  before: OrderState
  reason: string
  details: string
  pictures: string[]
  appliedAt: number
  /** Of the last answer. */
  examinedAt?: number
  /** What the shop or the mall said. */
  answer: string
  /** By which the goods go back. */
  parcel?: { courier: string; number: string; at: number }
  refundedAt?: number
}

export type Application = Pick<
  AfterSale,
  'order' | 'shop' | 'lines' | 'returns' | 'reason' | 'details' | 'pictures'
>

export function createAfterSales() {
  const all: AfterSale[] = []
  let last = 880_100

  return {
    all,
    /** A buyer's, the newest first. */
    of: (user: User) =>
      all.filter(({ order }) => order.buyer === user).toSorted((a, b) => b.appliedAt - a.appliedAt),
    byNumber: (number: unknown) => all.find((sale) => sale.number === number),

    /** Opens a case. Nothing when there is one already, or nothing that could go back. */
    apply(application: Application, at = Date.now()) {
      const { shop, lines } = application
      if (shop.state !== 3 && shop.state !== 4 && shop.state !== 5) return undefined
      if (!lines.length || lines.some((line) => line.caseNumber)) return undefined
      const number = `SH${++last}`
      const sale: AfterSale = {
        ...application,
        number,
        state: 0,
        before: shop.state,
        appliedAt: at,
        answer: '',
      }
      all.unshift(sale)
      for (const line of lines) line.caseNumber = number
      mark(sale, 8)
      return sale
    },
  }
}

const isWhole = ({ shop, lines }: AfterSale) => lines.length === shop.lines.length

/** Shows on the order how far the case is. */
function mark(sale: AfterSale, state: OrderState) {
  if (isWhole(sale)) sale.shop.state = state
  else for (const line of sale.lines) line.state = state === sale.before ? undefined : state
}

type Next = Partial<Record<AfterSaleState, AfterSaleState>>

/** The moves of a case. Each answers whether it stood where the move begins. */

/** The shop, or the mall, agrees: the goods go back first, then the money. */
export function agree(sale: AfterSale, at = Date.now()) {
  const first = sale.returns ? 4 : 6
  const next = ({ 0: first, 3: first, 5: 6, 8: 6 } as Next)[sale.state]
  if (!next) return false
  sale.state = next
  sale.examinedAt = at
  sale.answer = next === 4 ? '商家已同意，请在期限内寄回商品' : ''
  mark(sale, 11)
  return true
}

/** The shop refuses, which the buyer can take to the mall. What the mall refuses is closed. */
export function refuse(sale: AfterSale, answer = '商品不符合退换条件', at = Date.now()) {
  const next = ({ 0: 1, 5: 7, 3: 11, 8: 11 } as Next)[sale.state]
  if (!next) return false
  sale.state = next
  sale.examinedAt = at
  sale.answer = answer
  if (next === 11) close(sale)
  // A store's purchase goes on, and it may ask anew.
  else if (sale.order.isPurchase) mark(sale, sale.before)
  return true
}

function close(sale: AfterSale) {
  sale.state = 11
  // Goods that have not come yet still have to.
  mark(sale, sale.before === 5 ? 12 : sale.before)
}

/** Until when the buyer can answer; after that the case is closed. A refused purchase waits for no answer. */
function deadlineOf({ order, state, returns, examinedAt = 0 }: AfterSale) {
  if (state !== 4 && (order.isPurchase || (state !== 1 && state !== 7))) return undefined
  return new Date(examinedAt).setDate(new Date(examinedAt).getDate() + (returns ? 5 : 1))
}

/** Closes a case to which the buyer has not answered in time. */
export function lapse(sale: AfterSale, now = Date.now()) {
  const deadline = deadlineOf(sale)
  if (!deadline || now < deadline) return false
  sale.answer = '您未在期限内处理，售后已关闭'
  close(sale)
  return true
}

export function payBack(sale: AfterSale, at = Date.now()) {
  if (sale.state !== 6) return false
  sale.state = 12
  sale.refundedAt = at
  return refund(sale.order, sale.shop, sale.lines, at)
}

/** The buyer takes a refusal to the mall. */
export function takeToMall(sale: AfterSale) {
  if (sale.state !== 1 && sale.state !== 7) return false
  sale.state = sale.state === 1 ? 3 : 8
  return true
}

export function sendBack(sale: AfterSale, courier: string, number: string, at = Date.now()) {
  if (sale.state !== 4) return false
  sale.state = 5
  sale.parcel = { courier, number, at }
  sale.answer = ''
  return true
}

/** The buyer keeps what he has. He can ask anew. */
export function giveUp(sale: AfterSale) {
  if (![0, 1, 3, 4, 7, 8].includes(sale.state)) return false
  sale.state = 10
  for (const line of sale.lines) delete line.caseNumber
  mark(sale, sale.before)
  return true
}
