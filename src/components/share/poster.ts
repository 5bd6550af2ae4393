/**
 * A poster is a tree of boxes that contain texts, pictures and QR codes. Sizes are in px, for a poster about 300 px
 * wide. The parts of a box are stacked vertically, or side by side with `row`. Parts with `at` are positioned
 * absolutely and drawn over earlier parts.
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
  /** Position relative to the top left corner of the box. */
  at?: [x: number, y: number]
}

export interface PosterBox {
  parts: PosterPart[]
  /** Default: the available width. */
  width?: number
  /** Default: the height of the content. */
  height?: number
  row?: boolean
  gap?: number
  padding?: number
  /** Alignment across the direction of the parts. */
  align?: 'start' | 'center' | 'end'
  /** A colour, or the two colours of a vertical gradient. */
  fill?: string | [top: string, bottom: string]
  /** Colour of a dashed border. */
  border?: string
  radius?: PosterRadius
}

/** One radius for all corners, or one for each, clockwise from the top left. */
export type PosterRadius = number | [number, number, number, number]

export interface PosterText {
  text: string
  size: number
  color?: string
  weight?: number
  /** Maximum number of lines. A longer text ends with "...". */
  lines?: number
}

export interface PosterPicture {
  picture: string
  width: number
  /** Default: that of the whole picture. */
  height?: number
  radius?: PosterRadius
  /** Shows the whole picture instead of cropping it to the box. */
  whole?: true
  /** The poster fails when this picture cannot be loaded. */
  essential?: true
}

/** A QR code. */
export interface PosterCode {
  code: string
  size: number
}
