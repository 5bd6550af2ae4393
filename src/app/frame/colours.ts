import type { PageStyle } from '../pages'

/** A readable text colour for a background such as "#508E2E" or "#000". */
export function inkOn(ground: string) {
  const parts = ground.match(ground.length > 4 ? /[\da-f]{2}/gi : /[\da-f]/gi) ?? []
  const [red = 255, green = 255, blue = 255] = parts.map((part) => parseInt(part.padEnd(2, part), 16))
  return red * 0.3 + green * 0.6 + blue * 0.1 < 125 ? '#fff' : 'var(--ink)'
}

/** Styles of a page whose header differs from that of its area, which `src/app/style.css` defines. */
export function headerColours({ header }: PageStyle) {
  if (!header) return {}
  const [ground, ink] =
    header === 'theme' ? ['var(--theme-ground)', 'var(--ink-on-theme)'] : [header, inkOn(header)]
  const field = ink === 'var(--ink)' ? 'rgb(0 0 0 / 5%)' : 'rgb(255 255 255 / 90%)'
  return { '--header-ground': ground, '--header-ink': ink, '--header-field': field }
}
