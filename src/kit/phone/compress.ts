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

/** Writes a video anew at the size of a phone's screen. Fails when the device cannot. */
export async function compressVideo(path: string): Promise<CompressedVideo> {
  const { ALL_FORMATS, BlobSource, BufferTarget, Conversion, Input, Mp4OutputFormat, Output, QUALITY_HIGH } =
    await import('mediabunny')
  const file = await (await fetch(path)).blob()
  const target = new BufferTarget()
  const output = new Output({ format: new Mp4OutputFormat({ fastStart: 'in-memory' }), target })
  const input = new Input({ formats: ALL_FORMATS, source: new BlobSource(file) })
  const track = await input.getPrimaryVideoTrack()
  if (!track) throw new Error('The file holds no video')
  const longSide = Math.min(1280, Math.max(track.displayWidth, track.displayHeight))
  const conversion = await Conversion.init({
    input,
    output,
    video: {
      ...(track.displayWidth > track.displayHeight ? { width: longSide } : { height: longSide }),
      bitrate: QUALITY_HIGH,
    },
  })
  if (!conversion.isValid) throw new Error('This device cannot compress the video')
  await conversion.execute()
  if (!target.buffer || target.buffer.byteLength >= file.size) return { path, size: file.size }
  const smaller = new Blob([target.buffer], { type: 'video/mp4' })
  return { path: URL.createObjectURL(smaller), size: smaller.size }
}
