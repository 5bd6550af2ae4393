/**
 * What a franchise store buys and sells. The servers count these kinds in several ways: pages name them, and requests
 * take their numbers from here. `isDiscounted` kinds cost a store less than their purchase price.
 */
export const goodsKinds = {
  /** Shoppers pay for them with pick-up vouchers. */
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
  /** Of the programme. */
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
  /** Sold quickly, by the store's salespeople too. */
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
 * Whose number is read: `offered` in lists of what suppliers offer, `cart` in purchase carts and in the addresses of
 * purchase pages, `stock` in lists of what a store has bought, `orderLine` in purchase orders.
 */
type Numbered = 'offered' | 'cart' | 'stock' | 'orderLine'

export const kindNumbered = (by: Numbered, number: number | string | undefined) =>
  (Object.keys(goodsKinds) as GoodsKind[]).find((kind) => String(goodsKinds[kind][by]) === String(number))
