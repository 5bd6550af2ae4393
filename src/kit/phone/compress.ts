import { readFile } from './files'

/**
 * Number of pixels of a compressed picture. Documents and long descriptions of goods remain readable, and older phones
 * cannot draw much larger pictures.
 */
const maxPixels = 2560 * 1920

/** Photos are rewritten one after the other: several decoded ones can exceed the memory of a phone. */
let previous: Promise<unknown> = Promise.resolve()

/**
 * Rewrites a picture as a JPEG, with `quality` and `scale` in percent, and returns the path of the copy. The copy has
 * no metadata, such as the place where a photo was taken. GIFs keep their animation, and pictures that this device
 * cannot read stay as they are.
 */
export async function compressPicture(path: string, { quality = 80, scale = 100 } = {}) {
  try {
    const file = await readFile(path)
    if (file.type === 'image/gif') return path
    const copy = previous.then(() => rewrite(file, quality / 100, scale / 100))
    previous = copy.catch(() => {})
    return URL.createObjectURL(await copy)
  } catch {
    return path
  }
}

async function rewrite(file: Blob, quality: number, scale: number) {
  const image = await readImage(file)
  const { naturalWidth, naturalHeight } = image
  const factor = Math.min(scale, Math.sqrt(maxPixels / (naturalWidth * naturalHeight)))
  const canvas = document.createElement('canvas')
  canvas.width = Math.max(1, Math.round(naturalWidth * factor))
  canvas.height = Math.max(1, Math.round(naturalHeight * factor))
  const context = canvas.getContext('2d')
  if (!context) throw new Error('This phone cannot draw')
  // Transparent parts would turn black.
  context.fillStyle = '#fff'
  context.fillRect(0, 0, canvas.width, canvas.height)
  context.drawImage(image, 0, 0, canvas.width, canvas.height)
  return new Promise<Blob>((done, fail) =>
    canvas.toBlob((copy) => (copy ? done(copy) : fail(new Error('No picture'))), 'image/jpeg', quality),
  )
}

/** Decodes a picture for a canvas, turned upright as its metadata says. */
export async function readImage(file: Blob) {
  const image = new Image()
  image.src = URL.createObjectURL(file)
  try {
    await image.decode()
    return image
  } finally {
    URL.revokeObjectURL(image.src)
  }
}

export interface CompressedVideo {
  path: string
  /** In bytes. */
  size: number
}

/** In bytes. Compressing needs the whole video in memory. */
const maxConvertedSize = 100 * 1024 * 1024

/**
 * Converts a video with the given size in bytes to one that suits phones. Returns the original if it is too large for
 * that, or if the conversion fails or does not make it smaller.
 */
export async function compressVideo(path: string, size: number): Promise<CompressedVideo> {
  if (size >= maxConvertedSize) return { path, size }
  const file = await readFile(path)
  const smaller = await convert(file).catch((error: unknown) =>
    console.warn('The video stays as it is', error),
  )
  if (!smaller || smaller.size >= file.size) return { path, size: file.size }
  return { path: URL.createObjectURL(smaller), size: smaller.size }
}

const longSide = 1280

async function convert(file: Blob) {
  const { ALL_FORMATS, BlobSource, BufferTarget, Conversion, Input, Mp4OutputFormat, Output, QUALITY_HIGH } =
    await import('mediabunny')
  const input = new Input({ formats: ALL_FORMATS, source: new BlobSource(file) })
  const output = new Output({ format: new Mp4OutputFormat(), target: new BufferTarget() })
  const track = await input.getPrimaryVideoTrack()
  const [width, height] = [track?.displayWidth ?? 0, track?.displayHeight ?? 0]
  const scale = Math.min(1, longSide / Math.max(width, height))
  const conversion = await Conversion.init({
    input,
    output,
    // Encoders require even sizes. The height is computed from the width.
    video: { width: Math.round((width * scale) / 2) * 2, bitrate: QUALITY_HIGH },
  })
  if (!conversion.isValid) return undefined
  await conversion.execute()
  return output.target.buffer ? new Blob([output.target.buffer], { type: 'video/mp4' }) : undefined
}
