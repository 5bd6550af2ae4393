/**
 * Kinds of goods that a franchise store buys and sells. Servers use different codes for them: pages use the names, and
 * requests take the codes from here. `isDiscounted` kinds cost a store less than their purchase price.
 */
export const goodsKinds = {
  /** Shoppers pay with pick-up vouchers. */
  voucher: {
    text: '提货券商品',
    tag: '提货劵',
    priceLabel: '提货劵',
    isDiscounted: false,
    offered: 1,
    cart: 1,
    stock: 1,
    orderLine: 1,
  },
  /** Goods of the franchise programme. */
  green: {
    text: '绿销商品',
    tag: '绿销',
    priceLabel: '销售价',
    isDiscounted: true,
    offered: 0,
    cart: 2,
    stock: 0,
    orderLine: 2,
  },
  /** Quick sales, also by the store's salespeople. */
  quick: {
    text: '快消商品',
    tag: '快消',
    priceLabel: '销售价',
    isDiscounted: true,
    offered: 3,
    cart: 3,
    stock: 3,
    orderLine: 5,
  },
} as const

export type GoodsKind = keyof typeof goodsKinds

/**
 * Where the code is used: `offered` in lists of suppliers' goods, `cart` in purchase carts and addresses of purchase
 * pages, `stock` in lists of a store's stock, `orderLine` in purchase orders.
 */
type Numbered = 'offered' | 'cart' | 'stock' | 'orderLine'

export const kindNumbered = (by: Numbered, number: number | string | undefined) =>
  (Object.keys(goodsKinds) as GoodsKind[]).find((kind) => String(goodsKinds[kind][by]) === String(number))
