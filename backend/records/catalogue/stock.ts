/** Stock that orders consume: of a specification, or of an item in a flash sale. */
export interface Stocked {
  stock: number
  sold: number
}

export interface Taken {
  from: Stocked
  count: number
}

/** Reserves the stock for all lines of an order, or for none: then returns the first line that is short. */
export function takeStock(lines: Taken[]) {
  const taken: Taken[] = []
  for (const line of lines) {
    if (line.count > line.from.stock) {
      returnStock(taken)
      return line
    }
    move(line, line.count)
    taken.push(line)
  }
  return undefined
}

/** Returns the stock of a cancelled or refunded order. */
export function returnStock(lines: Taken[]) {
  for (const line of lines) move(line, -line.count)
}

function move({ from }: Taken, count: number) {
  from.stock -= count
  from.sold += count
}
