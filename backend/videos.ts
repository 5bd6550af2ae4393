import { readFileSync } from 'node:fs'
import { Hono, type Context } from 'hono'
import { sendFile } from './sendFile'

/** Videos, upright and without sound; `tools/videos.ts` makes them. */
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
  | 'seafood'
  | 'sweet'
  | 'rice'
  | 'places'

/** Many show the same few videos here: with a number, each has an address of its own. */
export const videoFile = (name: VideoName, number?: number) =>
  `/files/videos/${name}${number === undefined ? '' : `-${number}`}.mp4`

/** These show a few things that float about. The others are filmed: their first picture is their cover. */
const floating: VideoName[] = ['home', 'play', 'pasture', 'forest', 'garden', 'craft', 'winter']
export const coverOf = (name: VideoName, drawn: string) =>
  floating.includes(name) ? drawn : `${videoFile(name)}?vframe/jpg/offset/1`

/** The storage of videos gives one of their pictures too, to who asks for "?x-oss-process=video/snapshot,…" or the first. */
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
