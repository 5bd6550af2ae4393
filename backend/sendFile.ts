import type { Context } from 'hono'

/** Players ask for parts of a video, and some play nothing else. */
export function sendFile(c: Context, file: Uint8Array<ArrayBuffer>, type: string) {
  const headers = { 'content-type': type, 'accept-ranges': 'bytes' }
  const [, from, to] = /^bytes=(\d*)-(\d*)$/.exec(c.req.header('range') ?? '') ?? []
  if (!from) return c.body(file, 200, headers)
  const start = Number(from)
  const end = Math.min(to ? Number(to) : file.length - 1, file.length - 1)
  if (start > end) return c.body(null, 416, { 'content-range': `bytes */${file.length}` })
  return c.body(file.subarray(start, end + 1), 206, {
    ...headers,
    'content-range': `bytes ${start}-${end}/${file.length}`,
  })
}
