/** The colour of words that can be read on a ground, such as "#508E2E". */
export function inkOn(ground: string) {
  const [red = 255, green = 255, blue = 255] = (ground.match(/[\da-f]{2}/gi) ?? []).map((part) =>
    parseInt(part, 16),
  )
  return red * 0.3 + green * 0.6 + blue * 0.1 < 125 ? '#fff' : 'var(--ink)'
}
