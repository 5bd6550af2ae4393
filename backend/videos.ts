import { readFileSync } from 'node:fs'
import { Hono } from 'hono'

/** Short videos, upright and without sound; `tools/film.ts` makes them. */
export type Film = 'orchard' | 'field' | 'harbour' | 'tea' | 'home' | 'play'

export const video = (film: Film) => `/files/videos/${film}.mp4`

export const videos = new Hono()

/** Players ask for parts of a video, and some play nothing else. */
videos.get('/:name{[a-z]+\\.mp4}', (c) => {
  let film
  try {
    film = readFileSync(new URL(`./videos/${c.req.param('name')}`, import.meta.url))
  } catch {
    return c.notFound()
  }
  const headers = { 'content-type': 'video/mp4', 'accept-ranges': 'bytes' }
  const [, from, to] = /^bytes=(\d*)-(\d*)$/.exec(c.req.header('range') ?? '') ?? []
  if (!from) return c.body(new Uint8Array(film), 200, headers)
  const start = Number(from)
  const end = Math.min(to ? Number(to) : film.length - 1, film.length - 1)
  if (start > end) return c.body(null, 416, { 'content-range': `bytes */${film.length}` })
  return c.body(new Uint8Array(film.subarray(start, end + 1)), 206, {
    ...headers,
    'content-range': `bytes ${start}-${end}/${film.length}`,
  })
})
