/**
 * Makes a picture smaller: `quality` and `scale` in percent. A picture that cannot be read here, or would grow,
 * stays as it is.
 */
export async function compressPicture(path: string, { quality = 80, scale = 100 } = {}) {
  try {
    const file = await (await fetch(path)).blob()
    const picture = await createImageBitmap(file)
    const canvas = document.createElement('canvas')
    canvas.width = Math.max(1, Math.round((picture.width * scale) / 100))
    canvas.height = Math.max(1, Math.round((picture.height * scale) / 100))
    const context = canvas.getContext('2d')
    if (!context) return path
    // What is see-through would turn black.
    context.fillStyle = '#fff'
    context.fillRect(0, 0, canvas.width, canvas.height)
    context.drawImage(picture, 0, 0, canvas.width, canvas.height)
    picture.close()
    const smaller = await new Promise<Blob | null>((done) => canvas.toBlob(done, 'image/jpeg', quality / 100))
    return smaller && smaller.size < file.size ? URL.createObjectURL(smaller) : path
  } catch {
    return path
  }
}

export interface CompressedVideo {
  path: string
  /** In bytes. */
  size: number
}

/** Writes a video anew for the screen of a phone. One that this device cannot convert, or that would grow, stays. */
export async function compressVideo(path: string): Promise<CompressedVideo> {
  const file = await (await fetch(path)).blob()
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
    // Encoders want even sizes; the other side follows.
    video: { width: Math.round((width * scale) / 2) * 2, bitrate: QUALITY_HIGH },
  })
  if (!conversion.isValid) return undefined
  await conversion.execute()
  return output.target.buffer ? new Blob([output.target.buffer], { type: 'video/mp4' }) : undefined
}
