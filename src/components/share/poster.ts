/**
 * A poster is a small tree: boxes with texts, pictures and codes in them. Sizes are in px, of a poster about 300
 * wide. The parts of a box stand one under the other, or side by side; a part with a place of its own lies there,
 * over what comes before it.
 *
 *   const poster: PosterBox = {
 *     width: 300, fill: '#fff', radius: 12, padding: 16, gap: 12,
 *     parts: [
 *       { picture: goods.picture, width: 268, height: 268, radius: 8 },
 *       { text: goods.name, size: 16, weight: 600, lines: 2 },
 *       { code: address, size: 80, at: [204, 320] },
 *     ],
 *   }
 */
export type PosterPart = (PosterBox | PosterText | PosterPicture | PosterCode) & {
  /** From the left and the top of the box. */
  at?: [x: number, y: number]
}

export interface PosterBox {
  parts: PosterPart[]
  /** As wide as there is room, unless given. */
  width?: number
  /** As high as what is in it, unless given. */
  height?: number
  row?: boolean
  gap?: number
  padding?: number
  /** Across the direction in which the parts follow each other. */
  align?: 'start' | 'center' | 'end'
  /** A colour, or two that blend from top to bottom. */
  fill?: string | [top: string, bottom: string]
  /** The colour of a dashed line around it. */
  border?: string
  radius?: PosterRadius
}

/** Of all corners, or of each, clockwise from the top left. */
export type PosterRadius = number | [number, number, number, number]

export interface PosterText {
  text: string
  size: number
  color?: string
  weight?: number
  /** What does not fit into these ends with "...". */
  lines?: number
}

export interface PosterPicture {
  picture: string
  width: number
  height: number
  radius?: PosterRadius
  /** Shows the whole picture, in place of filling its box. */
  whole?: true
  /** Without it the poster is worth nothing. */
  essential?: true
}

/** A QR code of a text. */
export interface PosterCode {
  code: string
  size: number
}
