import { afterSaleStates, type AfterSaleState } from '../../src/common/orders/afterSales'
import { orderStates, type OrderState } from '../../src/common/orders/states'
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

/** What a buyer wants back of a shop's order, or of some of its lines. */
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

/** Shows on the order how far the case is. */
function mark(sale: AfterSale, state: OrderState) {
  if (isWhole(sale)) sale.shop.state = state
  else for (const line of sale.lines) line.state = state === sale.before ? undefined : state
}

/** The buyer can still give it up. */
const open: AfterSaleState[] = [toExamine, refused, withMall, toSendBack, goodsRefused, goodsWithMall]

type Moves = Partial<Record<AfterSaleState, AfterSaleState>>

/** The moves of a case. Each answers whether it stood where the move begins. */

/** The shop, or the mall, agrees: the goods go back first, then the money. */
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

/** The shop refuses, which the buyer can take to the mall. What the mall refuses is closed. */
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
  // A store's purchase goes on, and it may ask anew.
  else if (sale.order.isPurchase) mark(sale, sale.before)
  return true
}

function close(sale: AfterSale) {
  sale.state = closed
  // Goods that have not come yet still have to.
  mark(sale, sale.before === orderStates.received ? orderStates.closed : sale.before)
}

/** Until when the buyer can answer; after that the case is closed. A refused purchase waits for no answer. */
function deadlineOf({ order, state, returns, examinedAt = 0 }: AfterSale) {
  const isRefused = state === refused || state === goodsRefused
  if (state !== toSendBack && (order.isPurchase || !isRefused)) return undefined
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
  if (sale.state !== toRefund) return false
  sale.state = refunded
  sale.refundedAt = at
  return refund(sale.order, sale.shop, sale.lines, at)
}

/** The buyer takes a refusal to the mall. */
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

/** The buyer keeps what he has. He can ask anew. */
export function giveUp(sale: AfterSale) {
  if (!open.includes(sale.state)) return false
  sale.state = cancelled
  for (const line of sale.lines) delete line.caseNumber
  mark(sale, sale.before)
  return true
}
