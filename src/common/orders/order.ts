import type { OrderAddress } from '../api/address'
import type { Yuan } from '../api/goods'
import { decimalMath } from '../decimal'
import { regionText } from '../places/regionText'
import { lineStates, orderStates, refundStates } from './states'

/**
 * An order as all pages know it, the buyer's and the shop's, whichever reply it came with (`replies/`): each reply
 * names the same things differently and writes codes now as numbers, now as texts. Its names are those of the replies.
 */
export interface Order extends Amounts {
  /** Of a paid order, the id of its one shop's part. */
  orderId: string
  /** By which it is paid. */
  orderNumber: string
  serialNumber: string
  orderStatus: number
  /** The same in words, as a list tells it. */
  status: string
  /** The buyer fetches the goods at the shop. */
  pickUp: boolean
  /** One of `orderKinds`. */
  isPubGoods: number
  paymentChannel: number
  createTime: string
  payTime: string
  /** Empty before the goods have come. */
  confirmReceiptTime: string
  shippingTime: string
  buyerMessage: string
  /** Somebody else sends the parcels and hands the goods over: this shop only looks on. */
  isSentForShop: boolean
  /** Who gets the goods, and where. The buyer's list does not tell. */
  address?: OrderAddress
  shops: ShopOrder[]
}

export interface Amounts {
  /** Paid with money. */
  totalAmount: Yuan
  /** Paid with vouchers of the two kinds. */
  totalVor: Yuan
  wexaVor: Yuan
  couponAmount: Yuan
}

/** The part of an order that one shop sends. */
export interface ShopOrder {
  orderId: string
  serialNumber: string
  shopId: string
  shopName: string
  shopPhone: string
  shopAddress: string
  /** Made at the shop's counter. */
  offline: boolean
  /** Several are joined by "#". */
  shipNumber: string
  /** The courier. */
  emsName: string
  emsId: string
  /** There is an after-sales case. */
  mainApplyAfterSale: boolean
  supportRefund: boolean
  /** Refunds go through after-sales cases; an older order asks for them directly. */
  hasCases: boolean
  /** Why the shop has refused the last refund. */
  refundRefusal: string
  lines: OrderLine[]
}

export interface OrderLine {
  detailId: string
  productId: string
  /** Of the piece in the shop's stock. */
  repositoryId: string
  productImage: string
  productName: string
  /** Words before its name, on how it is sold: "提货券". */
  tags: readonly string[]
  groupName: string
  /** Of a piece; of a flash sale, what it cost there. */
  price: Yuan
  quantity: number
  childOrderStatus: number
  childOrderNumber: string
  pickUp: boolean
  /** It can be sent back within seven days. */
  productSupportRefund: boolean
  applyAfterSale: boolean
  /** Of its after-sales case. */
  afterSaleNo: string
}

/** Kinds of orders, by the codes of `isPubGoods`. 5 and 6 belong to the service centre too. */
export const orderKinds = {
  ordinary: 0,
  serviceCentre: 1,
  /** Goods that a franchise store has bought for its stock. */
  purchase: 2,
  flashSale: 3,
  greenSale: 7,
  quickSale: 8,
} as const

/** What is no number counts as nothing. */
const amountOf = (value: Yuan | null | undefined) => (Number.isFinite(Number(value)) ? value : 0)

export const sumOf = (values: (Yuan | null | undefined)[]) =>
  values.reduce<string>((sum, value) => decimalMath.add(sum, amountOf(value)), '0')

/** What all pieces of a line cost. */
export const totalOf = ({ price, quantity }: Pick<OrderLine, 'price' | 'quantity'>) =>
  decimalMath.round(decimalMath.multiply(price, quantity))

/** An address in one line. */
export const placeOf = (address: OrderAddress) => regionText(address) + address.detailed

/** Who gets an order, to be copied onto a parcel. */
export const consigneeText = ({ address }: Order) =>
  address ? `姓名:${address.consigneeName}  电话:${address.consigneePhone}  地址:${placeOf(address)}` : ''

/** Where the goods of an order go, or where they are fetched. */
export function destinationOf({ pickUp, address, shops: [shop] }: Order) {
  if (pickUp) return shop?.shopAddress ?? ''
  return address ? placeOf(address) : ''
}

/** What of a shop's part still goes to its buyer: not what he gets his money back for. */
export const linesToSend = ({ shops: [shop] }: Pick<Order, 'shops'>) =>
  (shop?.lines ?? []).filter(
    ({ childOrderStatus: state }) => state !== orderStates.refunded && state !== orderStates.refunding,
  )

/** How far the refund of a line is, while the rest of the order goes on. */
export const refundOf = ({ orderStatus }: Order, { childOrderStatus: state }: OrderLine) =>
  state !== orderStatus && refundStates.includes(state) ? lineStates[state] : undefined

/** Its buyer has opened an after-sales case: the mall decides it, not the shop. */
export const isWithMall = ({ orderStatus, shops: [shop] }: Order) =>
  shop?.hasCases === true &&
  [orderStatus, ...shop.lines.map((line) => line.childOrderStatus)].some(
    (state) => state === orderStates.refundAsked || state === orderStates.refunding,
  )

/** What pick-up vouchers have paid: an order takes those of one kind. */
export const vouchersOf = ({ wexaVor, totalVor }: Amounts) => (Number(wexaVor) ? wexaVor : totalVor)

/** The price of the goods, however it was met. */
export const priceOf = ({ totalAmount, totalVor, wexaVor, couponAmount }: Amounts) =>
  decimalMath.round(sumOf([totalAmount, totalVor, wexaVor, couponAmount]))

/** By which the parts of an order in all its shops are named. */
export const idsOf = ({ shops }: Order) => `[${shops.map(({ orderId }) => orderId).join(',')}]`
