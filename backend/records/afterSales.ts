import { afterSaleStates, type AfterSaleState } from '../../src/common/orders/afterSales'
import { orderStates, type OrderState } from '../../src/common/orders/states'
import { day } from '../dates'
import { refund, type Order, type OrderLine, type ShopOrder } from './order'
import type { User } from './users'

const {
  toExamine,
  refused,
  withMall,
  toSendBack,
  sentBack,
  toRefund,
  goodsRefused,
  goodsWithMall,
  cancelled,
  closed,
  refunded,
} = afterSaleStates

/** A request for after-sales service: for a shop's whole order or for some of its lines. */
export interface AfterSale {
  number: string
  order: Order
  shop: ShopOrder
  lines: OrderLine[]
  /** Whether the goods are returned too, not only the money. */
  returns: boolean
  state: AfterSaleState
  /** State of the shop's order before the case was opened. */
  before: OrderState
  reason: string
  details: string
  pictures: string[]
  appliedAt: number
  /** Time of the last decision. */
  examinedAt?: number
  /** Reason given by the shop or the mall. */
  answer: string
  /** The parcel in which the goods are returned. */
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
    /** A buyer's cases, newest first. */
    of: (user: User) =>
      all.filter(({ order }) => order.buyer === user).toSorted((a, b) => b.appliedAt - a.appliedAt),
    byNumber: (number: unknown) => all.find((sale) => sale.number === number),

    /** Opens a case. Returns undefined when there is one already or nothing can be refunded. */
    apply(application: Application, at = Date.now()) {
      const { shop, lines } = application
      if (
        shop.state !== orderStates.toShip &&
        shop.state !== orderStates.toReceive &&
        shop.state !== orderStates.received
      )
        return undefined
      if (!lines.length || lines.some((line) => line.caseNumber)) return undefined
      const number = `SH${++last}`
      const sale: AfterSale = {
        ...application,
        number,
        state: toExamine,
        before: shop.state,
        appliedAt: at,
        answer: '',
      }
      all.unshift(sale)
      for (const line of lines) line.caseNumber = number
      mark(sale, orderStates.refundAsked)
      return sale
    },
  }
}

const isWhole = ({ shop, lines }: AfterSale) => lines.length === shop.lines.length

/** Shows the case's progress on the order. */
function mark(sale: AfterSale, state: OrderState) {
  if (isWhole(sale)) sale.shop.state = state
  else for (const line of sale.lines) line.state = state === sale.before ? undefined : state
}

/** States in which the buyer can still withdraw the case. */
const open: AfterSaleState[] = [toExamine, refused, withMall, toSendBack, goodsRefused, goodsWithMall]

type Moves = Partial<Record<AfterSaleState, AfterSaleState>>

/** Transitions of a case. Each returns whether the case was in a matching state. */

/** The shop or the mall approves: first the goods are returned, then the money is refunded. */
export function agree(sale: AfterSale, at = Date.now()) {
  const first = sale.returns ? toSendBack : toRefund
  const moves: Moves = {
    [toExamine]: first,
    [withMall]: first,
    [sentBack]: toRefund,
    [goodsWithMall]: toRefund,
  }
  const next = moves[sale.state]
  if (!next) return false
  sale.state = next
  sale.examinedAt = at
  sale.answer = next === toSendBack ? '商家已同意，请在期限内寄回商品' : ''
  mark(sale, orderStates.refunding)
  return true
}

/** The shop refuses, and the buyer can appeal to the mall. A refusal by the mall closes the case. */
export function refuse(sale: AfterSale, answer = '商品不符合退换条件', at = Date.now()) {
  const moves: Moves = {
    [toExamine]: refused,
    [sentBack]: goodsRefused,
    [withMall]: closed,
    [goodsWithMall]: closed,
  }
  const next = moves[sale.state]
  if (!next) return false
  sale.state = next
  sale.examinedAt = at
  sale.answer = answer
  if (next === closed) close(sale)
  // A store's purchase continues, and the store may apply again.
  else if (sale.order.isPurchase) mark(sale, sale.before)
  return true
}

function close(sale: AfterSale) {
  sale.state = closed
  // Goods that have not arrived yet are still delivered.
  mark(sale, sale.before === orderStates.received ? orderStates.closed : sale.before)
}

/** Until when the buyer must respond before the case is closed. A refused purchase has no deadline. */
function deadlineOf({ order, state, returns, examinedAt = 0 }: AfterSale) {
  const isRefused = state === refused || state === goodsRefused
  if (state !== toSendBack && (order.isPurchase || !isRefused)) return undefined
  return examinedAt + (returns ? 5 : 1) * day
}

/** Closes a case whose deadline has passed. */
export function lapse(sale: AfterSale, now = Date.now()) {
  const deadline = deadlineOf(sale)
  if (!deadline || now < deadline) return false
  sale.answer = '您未在期限内处理，售后已关闭'
  close(sale)
  return true
}

export function payBack(sale: AfterSale, at = Date.now()) {
  if (sale.state !== toRefund) return false
  sale.state = refunded
  sale.refundedAt = at
  return refund(sale.order, sale.shop, sale.lines, at)
}

/** The buyer appeals a refusal to the mall. */
export function takeToMall(sale: AfterSale) {
  if (sale.state !== refused && sale.state !== goodsRefused) return false
  sale.state = sale.state === refused ? withMall : goodsWithMall
  return true
}

export function sendBack(sale: AfterSale, courier: string, number: string, at = Date.now()) {
  if (sale.state !== toSendBack) return false
  sale.state = sentBack
  sale.parcel = { courier, number, at }
  sale.answer = ''
  return true
}

/** The buyer withdraws the case and can apply again later. */
export function giveUp(sale: AfterSale) {
  if (!open.includes(sale.state)) return false
  sale.state = cancelled
  for (const line of sale.lines) delete line.caseNumber
  mark(sale, sale.before)
  return true
}
