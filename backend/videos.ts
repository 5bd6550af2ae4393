import { readFileSync } from 'node:fs'
import { Hono } from 'hono'
import { sendFile } from './sendFile'

/** Short videos, upright and without sound; `tools/film.ts` makes them. */
export type Film =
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

export const video = (film: Film) => `/files/videos/${film}.mp4`

export const videos = new Hono()

videos.get('/:name{[a-z]+\\.mp4}', (c) => {
  try {
    const film = readFileSync(new URL(`./videos/${c.req.param('name')}`, import.meta.url))
    return sendFile(c, new Uint8Array(film), 'video/mp4')
  } catch {
    return c.notFound()
  }
})
