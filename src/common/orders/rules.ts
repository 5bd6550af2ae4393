import { day, readDate } from '../dates'
import { serverNow } from '../serverClock'
import { orderKinds, type BuyerOrder, type Order, type OrderLine, type OrderWith } from './order'
import { vouchersOnly } from './paidWith'
import { orderStates, refundStates, sentStates } from './states'

/** What a buyer can do with an order. */
export type BuyerAction =
  | 'cancel'
  | 'pay'
  | 'logistics'
  /** Request after-sales service. */
  | 'apply'
  /** View the after-sales case. */
  | 'case'
  /** Request a refund in the older way, without a case. */
  | 'refund'
  | 'pickUpCode'
  | 'receive'
  | 'evaluate'
  | 'evaluation'

/** What a shop can do with an order, and a franchise store with a purchase. */
export type ShopAction =
  | 'cancel'
  /** Pay for a purchase. */
  | 'settle'
  | 'ship'
  | 'changeParcel'
  | 'logistics'
  /** Hand over the goods after scanning the pick-up code. */
  | 'writeOff'
  /** Add a purchase to the stock. */
  | 'store'
  /** Request after-sales service from the supplier, or view its result. */
  | 'apply'
  | 'case'
  /** Decide on a refund request without an after-sales case. */
  | 'refuseRefund'
  | 'agreeRefund'

const { toPay, toConfirm, toShip, toReceive, received, evaluated, refunded, refundAsked, refunding, closed } =
  orderStates
const withoutEvaluation = 5
const withoutService: number[] = [6, orderKinds.greenSale, orderKinds.quickSale]
const ordinary: number[] = [orderKinds.ordinary, orderKinds.flashSale]
/** Paid at the counter or with vouchers only, so the app takes no payment. */
const paidElsewhere = [5, vouchersOnly, 15, 16, 101, 102, 103]

/** States in which the buyer's list links to the order's after-sales case. */
const withCase: number[] = [toShip, toReceive, received, refunding, closed]

const allowed = <Action extends string>(actions: Record<Action, boolean>) =>
  (Object.keys(actions) as Action[]).filter((action) => actions[action])

/** Whether the receipt was more than seven days ago, after which there is no after-sales service. */
export function isOverSevenDays(receipt: string, now = serverNow()) {
  const start = readDate(receipt)
  return start !== undefined && now - start.getTime() > 7 * day
}

/** Buttons of an entry in the buyer's list, in their order. The rules differ from those of the order page. */
export function buyerListActions(order: BuyerOrder, now = serverNow()): BuyerAction[] {
  const { orderStatus: state, pickUp, isPubGoods: kind, paymentChannel } = order
  const [shop] = order.shops
  if (!shop) return []
  const { mainApplyAfterSale: hasCase, supportRefund, hasCases, lines } = shop
  const isFresh = !isOverSevenDays(order.confirmReceiptTime, now)

  const mayApply =
    !hasCase &&
    paymentChannel !== vouchersOnly &&
    ((state === toShip && hasCases && !withoutService.includes(kind)) ||
      (state === toReceive && ordinary.includes(kind) && pickUp && !supportRefund && hasCases) ||
      ((state === toReceive || state === received) &&
        ordinary.includes(kind) &&
        (supportRefund || pickUp) &&
        mayReturnAll(lines) &&
        isFresh))
  return allowed({
    cancel: state === toPay,
    pay: state === toPay && !paidElsewhere.includes(paymentChannel),
    logistics:
      state === toConfirm ||
      state === closed ||
      (!pickUp && sentStates.includes(state)) ||
      (!pickUp && (state === refundAsked || state === refunding) && shop.shipNumber !== ''),
    apply: mayApply,
    case:
      (withCase.includes(state) && hasCase) || ((state === refunded || state === refundAsked) && hasCases),
    pickUpCode: state === toReceive && pickUp,
    receive: state === toReceive,
    evaluate: state === received,
    evaluation: state === evaluated && kind !== withoutEvaluation,
  })
}

/** Buttons at the bottom of the buyer's order page, in their order. */
export function buyerActions(
  order: BuyerOrder,
  { readOnly = false, now = serverNow() }: { readOnly?: boolean; now?: number } = {},
): BuyerAction[] {
  const { orderStatus: state, pickUp, isPubGoods: kind, paymentChannel } = order
  const [shop] = order.shops
  if (!shop) return []
  const { mainApplyAfterSale: hasCase, supportRefund, hasCases } = shop

  const mayApply =
    hasCases &&
    !hasCase &&
    shop.lines.every(allowsWholeOrder) &&
    ((state === toShip && paymentChannel !== vouchersOnly && !withoutService.includes(kind)) ||
      ((state === toReceive || state === received) &&
        ordinary.includes(kind) &&
        supportRefund &&
        !isOverSevenDays(order.confirmReceiptTime, now)))
  return allowed({
    evaluate: !readOnly && state === received,
    refund:
      !readOnly &&
      state === (pickUp ? toReceive : toShip) &&
      Number(order.totalAmount) > 0 &&
      !hasCases &&
      kind !== orderKinds.greenSale,
    evaluation: !readOnly && state === evaluated && kind !== withoutEvaluation,
    apply: mayApply,
    // Not every server names the case here. It is also listed under "售后".
    case: !readOnly && hasCase && shop.lines.some((line) => line.afterSaleNo),
    cancel: !readOnly && state === toPay,
    pay: !readOnly && state === toPay && !paidElsewhere.includes(paymentChannel),
    receive: !readOnly && state === toReceive,
  })
}

/** In the list, several lines can be returned unless one is known not to be. A single line must be known to be. */
const mayReturnAll = (lines: OrderLine[]) =>
  lines.length === 1
    ? lines[0]!.productSupportRefund === true
    : lines.every((line) => line.productSupportRefund !== false)

/** Whether a line allows returning the whole order from the order page. */
const allowsWholeOrder = ({ childOrderStatus, productSupportRefund, pickUp }: OrderLine) =>
  childOrderStatus === toShip || productSupportRefund !== false || (childOrderStatus === toReceive && pickUp)

/** Whether the order page offers after-sales service for a single line. */
export function mayApplyForLine(order: BuyerOrder, line: OrderLine, now = serverNow()) {
  const { childOrderStatus: state, productSupportRefund, pickUp, applyAfterSale } = line
  const hasCases = order.shops[0]?.hasCases ?? false
  if (applyAfterSale || order.paymentChannel === vouchersOnly || withoutService.includes(order.isPubGoods))
    return false
  if (state === toShip) return !pickUp && hasCases
  if (state === toReceive) return (productSupportRefund === true || pickUp) && hasCases
  return (
    state === received &&
    productSupportRefund === true &&
    order.isPubGoods === orderKinds.ordinary &&
    !isOverSevenDays(order.confirmReceiptTime, now)
  )
}

/** The address can be changed until the goods are shipped. */
export const mayChangeAddress = ({ orderStatus, pickUp }: Order) =>
  !pickUp && (orderStatus === toPay || orderStatus === toShip)

/** Buttons of an entry in the shop's order list, in their order. */
export function shopListActions({ orderStatus: state, pickUp, shops }: Order) {
  const decides = state === refundAsked && !shops[0]?.hasCases
  return allowed<Exclude<ShopAction, 'cancel' | 'settle' | 'store' | 'apply' | 'case'>>({
    ship: state === toShip,
    writeOff: state === toReceive && pickUp,
    changeParcel: state === toReceive && !pickUp,
    logistics: sentStates.includes(state) && !pickUp,
    refuseRefund: decides,
    agreeRefund: decides,
  })
}

/**
 * Buttons on the shop's order page, in their order. `bought`: this shop has placed the order with a supplier. Only the
 * buyer can pay or cancel.
 */
export function shopActions({ orderStatus: state, pickUp, isPubGoods }: Order, { bought = false } = {}) {
  const sells = isPubGoods !== orderKinds.purchase
  return allowed<Exclude<ShopAction, 'refuseRefund' | 'agreeRefund' | 'apply' | 'case'>>({
    writeOff: state === toReceive && pickUp && sells,
    changeParcel: state === toReceive && !pickUp && sells,
    logistics: sentStates.includes(state) && !pickUp,
    ship: state === toShip && !pickUp && sells,
    store: state === toReceive && bought && !sells,
    cancel: state === toPay && bought,
    settle: state === toPay && bought,
  })
}

/** Buttons of a franchise store's purchase. */
export function purchaseActions({ orderStatus: state, pickUp, shops: [shop] }: Order) {
  const { hasCases: hasService = false, mainApplyAfterSale: hasCase = false } = shop ?? {}
  return allowed<'store' | 'logistics' | 'apply' | 'case'>({
    logistics: sentStates.includes(state) && !pickUp,
    apply: hasService && (state === toShip || state === toReceive),
    case: hasService && (hasCase || refundStates.includes(state)),
    store: state === toReceive && !pickUp,
  })
}

/** Buttons of the same order on the supplier's side. */
export const supplyActions = ({ orderStatus: state, pickUp }: Order) =>
  allowed<'ship' | 'logistics'>({
    ship: state === toShip && !pickUp,
    logistics: sentStates.includes(state) && !pickUp,
  })

/** Buttons of a franchise store's sale, in its list or on the order page. */
export function storeActions(
  { orderStatus: state, pickUp, isSentForShop }: OrderWith<'isSentForShop'>,
  { inList = false } = {},
) {
  return allowed<'ship' | 'writeOff' | 'logistics' | 'changeParcel'>({
    ship: state === toShip && (inList || !pickUp),
    writeOff: state === toReceive && pickUp && (inList || !isSentForShop),
    logistics: sentStates.includes(state) && !pickUp,
    changeParcel: state === toReceive && !pickUp && !isSentForShop,
  })
}
