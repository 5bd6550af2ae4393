import type { Context } from 'hono'

/** Maximum size of the response to a range request without an end. Players request the rest later. */
const maxBytes = 8_000_000

/** Supports range requests, which video players send and some require. */
export async function sendFile(c: Context, file: Uint8Array<ArrayBuffer> | Blob, type: string) {
  const length = 'size' in file ? file.size : file.length
  const part = async (from: number, to: number) =>
    'size' in file ? file.slice(from, to).arrayBuffer() : file.subarray(from, to)
  const headers = { 'content-type': type, 'accept-ranges': 'bytes' }
  const [, from, to] = /^bytes=(\d*)-(\d*)$/.exec(c.req.header('range') ?? '') ?? []
  if (!from) return c.body(await part(0, length), 200, headers)
  const start = Number(from)
  const end = Math.min(to ? Number(to) : start + maxBytes - 1, length - 1)
  if (start > end) return c.body(null, 416, { 'content-range': `bytes */${length}` })
  return c.body(await part(start, end + 1), 206, {
    ...headers,
    'content-range': `bytes ${start}-${end}/${length}`,
  })
}
