/** The browser's own reader, where it has one: it knows bar codes too. */
declare class BarcodeDetector {
  detect(picture: ImageBitmapSource): Promise<{ rawValue: string }[]>
}

/** Long side of the picture in which a code is looked for. */
const enough = 800

/** Reads the code in a picture; gives nothing when there is none. */
export async function readCode(picture: HTMLVideoElement | ImageBitmap): Promise<string | undefined> {
  if ('BarcodeDetector' in globalThis) {
    const [code] = await new BarcodeDetector().detect(picture).catch(() => [])
    if (code) return code.rawValue
  }
  const [width, height] =
    picture instanceof HTMLVideoElement
      ? [picture.videoWidth, picture.videoHeight]
      : [picture.width, picture.height]
  const scale = Math.min(1, enough / Math.max(width, height))
  const canvas = document.createElement('canvas')
  canvas.width = Math.round(width * scale)
  canvas.height = Math.round(height * scale)
  const context = canvas.getContext('2d', { willReadFrequently: true })
  if (!context || !canvas.width || !canvas.height) return undefined
  context.drawImage(picture, 0, 0, canvas.width, canvas.height)
  const { default: decode } = await import('qr/decode.js')
  try {
    return decode(context.getImageData(0, 0, canvas.width, canvas.height))
  } catch {
    return undefined
  }
}
