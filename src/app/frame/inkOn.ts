/** A readable text colour for a background such as "#508E2E" or "#000". */
export function inkOn(ground: string) {
  const parts = ground.match(ground.length > 4 ? /[\da-f]{2}/gi : /[\da-f]/gi) ?? []
  const [red = 255, green = 255, blue = 255] = parts.map((part) => parseInt(part.padEnd(2, part), 16))
  return red * 0.3 + green * 0.6 + blue * 0.1 < 125 ? '#fff' : 'var(--ink)'
}
