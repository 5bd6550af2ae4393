const taken = new Map<string, Promise<Uint8Array<ArrayBuffer>>>()

/**
 * Converts an SVG with embedded pictures to a photograph, which browsers display ten times faster. A mall's pages
 * contain many of them.
 */
export function photograph(drawing: string) {
  let photo = taken.get(drawing)
  if (!photo) taken.set(drawing, (photo = take(drawing)))
  return photo
}

async function take(drawing: string) {
  const { default: sharp } = await import('sharp')
  // The SVG renderer does not support WebP.
  const pictures = new Set(drawing.match(/data:image\/webp;base64,[^"]+/g))
  for (const picture of pictures) {
    const data = await sharp(Buffer.from(picture.split(',')[1] ?? '', 'base64'))
      .png()
      .toBuffer()
    drawing = drawing.replaceAll(picture, `data:image/png;base64,${data.toString('base64')}`)
  }
  return new Uint8Array(await sharp(Buffer.from(drawing)).webp({ quality: 84 }).toBuffer())
}
