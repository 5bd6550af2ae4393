import { readdirSync } from 'node:fs'
import type { HttpBindings } from '@hono/node-server'
import { Hono } from 'hono'
import { createCipher } from './cipher'
import { invitationPictures } from './invitationPictures'
import { lines } from './lines'
import { giftAnimations } from './live/giftAnimations'
import { signalling } from './live/signalling'
import { map } from './map'
import { network } from './network'
import { pictures } from './pictures'
import { sharePictures } from './sharePictures'
import { skinPictures } from './skinPictures'
import { passTime } from './records/passTime'
import { createWorld } from './records/world'
import * as servers from './servers'
import type { Call, Environment } from './servers'
import type { Settings } from './settings'
import { switches } from './switches/page'

import './manners'
// The first groups on the page of switches.
import './switches/network'
import './switches/people'

// Loads every file in the areas' folders. Each registers its own routes, switches and bills.
const files = readdirSync(import.meta.dirname, { recursive: true, encoding: 'utf8' })
  .map((file) => file.replaceAll('\\', '/'))
  .sort()
for (const file of files) if (/\/.*(?<!\.test)\.ts$/.test(file)) await import(/* @vite-ignore */ `./${file}`)

/**
 * The stand-in for the mall's servers. All records are kept in memory and start from their seeds: each backend is a new
 * world.
 */
export function createBackend(settings: Settings) {
  const world = createWorld()
  const cipher = createCipher(settings)
  const backend = new Hono<Environment>()

  backend.use(async (c, next) => {
    c.set('world', world)
    c.set('cipher', cipher)
    c.set('settings', settings)
    passTime(world)
    await next()
  })
  backend.use('/servers/*', network)
  // Set by every HTTP server. Tests run without one.
  backend.use('/servers/*', async (c, next) => {
    await next()
    c.header('date', new Date().toUTCString())
  })
  backend.use('/servers/*', async (c, next) => {
    await readBody(c)
    await next()
  })

  backend.route('/servers/mall', servers.mall)
  backend.route('/servers/mall2', servers.mall2)
  backend.route('/servers/portal', servers.portal)
  backend.route('/servers/promotion', servers.promotion)
  backend.route('/servers/promotion-proxy', servers.promotionProxy)
  backend.route('/servers/agent', servers.agent)
  backend.route('/servers/activity', servers.activity)
  backend.route('/servers/service/center', servers.serviceCenter)
  backend.route('/servers/voucher/gwq/api', servers.voucherPartner)
  backend.route('/servers/platform', servers.platform)
  backend.route('/servers/map', map)
  backend.route('/servers/lines', lines)
  backend.route('/servers/live', signalling)
  backend.post('/servers/meal/api/app', (c) => {
    const operation = new URL(c.req.header('service') ?? '/', c.req.url)
    return servers.meal.fetch(new Request(operation, { method: 'POST', headers: c.req.raw.headers }), {
      given: c.var,
    })
  })
  backend.use('/files/*', async (c, next) => {
    await next()
    // An SVG can contain scripts, so it must not run as a page when opened directly.
    c.header(
      'content-security-policy',
      "default-src 'none'; style-src 'unsafe-inline'; img-src data:; sandbox",
    )
    c.header('x-content-type-options', 'nosniff')
  })
  backend.route('/files/gifts', giftAnimations)
  backend.route('/files/app', skinPictures)
  backend.route('/files', sharePictures)
  backend.route('/files', invitationPictures)
  backend.route('/files', pictures)
  backend.route('/switches', switches)
  for (const server of [backend, servers.meal]) {
    server.notFound((c) => {
      console.warn(`The stand-in has no answer to ${c.req.method} ${c.req.path}`)
      return servers.refuse(c, '服务暂未开放', 404)
    })
    server.onError((error, c) => {
      console.error(error)
      c.status(500)
      return servers.refuse(c, '系统繁忙，请稍后再试', 500)
    })
  }

  return {
    world,
    /** `connection` is provided by a real HTTP server, where a lost network closes it. */
    fetch: async (request: Request, connection?: HttpBindings) => backend.fetch(request, connection),
  }
}

export type Backend = ReturnType<typeof createBackend>

async function readBody(c: Call) {
  const fields: Record<string, unknown> = { ...c.req.query() }
  const files: File[] = []
  let isText = false
  const type = c.req.header('content-type') ?? ''
  if (c.req.method !== 'GET') {
    if (type.startsWith('application/json')) {
      const text = await c.req.text()
      c.set('text', text)
      const sent = readJson(text)
      // The signature of a bare id is that of its characters.
      isText = typeof sent !== 'object'
      Object.assign(fields, isText ? text : sent)
    } else if (type) {
      for (const [name, value] of await c.req.raw.formData()) {
        if (typeof value === 'string') fields[name] = value
        else files.push(value)
      }
    }
  }
  c.set('body', fields)
  c.set('unread', new Set(isText ? [] : Object.keys(fields)))
  c.set('files', files)
}

/** Parses a JSON body. Ids may be sent as numbers or as texts. */
function readJson(text: string): unknown {
  try {
    return JSON.parse(text, (name, value: unknown) =>
      typeof value === 'number' && /id$/i.test(name) ? String(value) : value,
    )
  } catch {
    return {}
  }
}
