/** A line of goods chosen for ordering. */
export interface OrderSkuLine {
  count: number
}

/** The goods chosen for ordering, handed from goods pages and the cart to order confirmation. */
export interface OrderSkuData {
  list: { lines: OrderSkuLine[] }[]
}
