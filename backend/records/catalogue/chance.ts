/** A seeded random number generator: the same seed always gives the same numbers. */
export function numbersFrom(seed: number) {
  let state = Math.imul(seed, 2_654_435_761)
  return (from: number, to: number) => {
    state = (state + 0x6d2b79f5) | 0
    let mixed = Math.imul(state ^ (state >>> 15), state | 1)
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61)
    return from + (((mixed ^ (mixed >>> 14)) >>> 0) % Math.max(1, to - from + 1))
  }
}
