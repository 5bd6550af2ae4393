/** What orders use up: a specification of goods, or goods of a flash sale. */
export interface Stocked {
  stock: number
  sold: number
}

export interface Taken {
  from: Stocked
  count: number
}

/** Takes all lines of an order, or none of them: then it gives the line that is short. */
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

/** Gives back what a cancelled or refunded order had taken. */
export function returnStock(lines: Taken[]) {
  for (const line of lines) move(line, -line.count)
}

function move({ from }: Taken, count: number) {
  from.stock -= count
  from.sold += count
}
