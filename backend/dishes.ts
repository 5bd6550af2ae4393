import { readFileSync } from 'node:fs'
import { Hono } from 'hono'
import { sendFile } from './sendFile'

/** Photographs of dishes and dining rooms, made by `tools/dishes.py`. */
export const dishPhoto = (name: string) => `/files/dishes/${name}.webp`

export const dishes = new Hono()

dishes.get('/:name{[a-z]+\\.webp}', (c) => {
  try {
    const photo = readFileSync(new URL(`./dishes/${c.req.param('name')}`, import.meta.url))
    c.header('cache-control', 'max-age=86400')
    return sendFile(c, new Uint8Array(photo), 'image/webp')
  } catch {
    return c.notFound()
  }
})
