import { readImage, securedAddress } from '@/kit'
import { layoutPoster } from './layoutPoster'
import type { PosterBox, PosterPart, PosterPicture } from './poster'

/** Canvas pixels per px of the poster. Matches the pixel density of phones. */
const maxScale = 3
/** Maximum canvas size in pixels on older phones. */
const maxPixels = 16_000_000

/** Paints a poster and returns the object URL of its picture. Throws when an essential picture cannot be loaded. */
export async function paintPoster(poster: PosterBox) {
  const requiredPictures = picturesIn(poster)
  const pictures = new Map(
    await Promise.all(requiredPictures.map(async (part) => [part.picture, await loadPicture(part)] as const)),
  )
  const canvas = document.createElement('canvas')
  const context = canvas.getContext('2d')
  if (!context) throw new Error('This phone cannot paint')
  const { width, height, draw } = layoutPoster(context, poster, pictures)
  const scale = Math.min(maxScale, Math.sqrt(maxPixels / (width * height)))
  canvas.width = width * scale
  canvas.height = height * scale
  context.scale(scale, scale)
  draw(0, 0)
  const file = await new Promise<Blob | null>((done) => canvas.toBlob(done))
  if (!file) throw new Error('The poster could not be written')
  return URL.createObjectURL(file)
}

const picturesIn = (part: PosterPart): PosterPicture[] =>
  'picture' in part ? [part] : 'parts' in part ? part.parts.flatMap(picturesIn) : []

async function loadPicture({ picture, essential }: PosterPicture) {
  try {
    // Fetch the file, because a canvas with a cross-origin image cannot be exported. Bypass the cache: it may hold a
    // response without CORS headers from when a page showed the picture.
    const file = await (await fetch(securedAddress(picture), { cache: 'reload' })).blob()
    return await readImage(file)
  } catch (error) {
    if (essential) throw error
    console.warn(`${picture} is missing on a poster`)
    return undefined
  }
}
