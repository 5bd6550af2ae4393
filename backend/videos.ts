import { readFileSync } from 'node:fs'
import { Hono, type Context } from 'hono'
import { sendFile } from './sendFile'

/** Silent portrait videos, made by `tools/videos.ts`. */
export type VideoName =
  | 'orchard'
  | 'field'
  | 'harbour'
  | 'tea'
  | 'home'
  | 'play'
  | 'kitchen'
  | 'pasture'
  | 'forest'
  | 'garden'
  | 'craft'
  | 'winter'
  | 'noodles'
  | 'stew'
  | 'dimsum'
  | 'street'
  | 'sweet'
  | 'rice'
  | 'places'

/** Many records share the same few videos. A number gives each its own address. */
export const videoFile = (name: VideoName, number?: number) =>
  `/files/videos/${name}${number === undefined ? '' : `-${number}`}.mp4`

/** Animated drawings, which use a drawn cover. Filmed videos use their first frame. */
const floating: VideoName[] = ['home', 'play', 'pasture', 'forest', 'garden', 'craft', 'winter']
export const coverOf = (name: VideoName, drawn: string) =>
  floating.includes(name) ? drawn : `${videoFile(name)}?vframe/jpg/offset/1`

/** The video storage also returns a frame, for "?x-oss-process=video/snapshot,…" or for the first one. */
export const wantsPicture = (c: Context) =>
  c.req.query('x-oss-process')?.startsWith('video/snapshot') === true ||
  c.req.query('vframe/jpg/offset/1') !== undefined

export const videos = new Hono()

videos.get('/:name{[a-z\\d-]+\\.mp4}', (c) => {
  const name = c.req.param('name').replace(/[-.].*/, '')
  const [type, ending] = wantsPicture(c) ? ['image/jpeg', 'jpg'] : ['video/mp4', 'mp4']
  try {
    const file = readFileSync(new URL(`./videos/${name}.${ending}`, import.meta.url))
    return sendFile(c, new Uint8Array(file), type)
  } catch {
    return c.notFound()
  }
})
