import type { HttpBindings } from '@hono/node-server'
import { Hono, type Context, type MiddlewareHandler } from 'hono'
import type { ApiEnvelope } from '../src/common/reply'
import type { Cipher } from './cipher'
import type { Settings } from './settings'
import { recordsOf } from './records/recordsOf'
import type { User } from './records/users'
import type { World } from './records/world'

export interface Variables {
  world: World
  cipher: Cipher
  settings: Settings
  /** What the request carries, whatever its encoding; uploaded files apart. */
  body: Record<string, unknown>
  files: File[]
  /** The body of the few requests that send a bare JSON text. */
  text: string
  /** Behind `signedIn`. */
  user: User
}

export interface Environment {
  Variables: Variables
  /** The connection, where there is one; `given` passes a request on to the server of the meal coupons. */
  Bindings: Partial<HttpBindings> & { given?: Variables }
}

export type Call = Context<Environment>
export type Middleware = MiddlewareHandler<Environment>

/**
 * The mall's servers. A file for each area of paths adds its requests to one of them. A reply
 * reads like the rule that it plays:
 *
 *   mall.post('/api/shopcart/remove', signedIn, (c) => {
 *     const { id } = form<{ id: string }>(c)
 *     ...
 *     return ok(c)
 *   })
 */
function server() {
  const app = new Hono<Environment>()
  const taken = new Set<string>()
  for (const method of ['get', 'post'] as const) {
    const add = app[method] as (path: string, ...handlers: Middleware[]) => typeof app
    app[method] = ((path: string, ...handlers: Middleware[]) => {
      const request = `${method.toUpperCase()} ${path}`
      if (taken.has(request)) throw new Error(`${request} is answered already: grep backend/ for its path`)
      taken.add(request)
      return add(path, ...handlers)
    }) as (typeof app)[typeof method]
  }
  return app
}

export const mall = server()
export const portal = server()
export const promotion = server()
export const promotionProxy = server()
export const agent = server()
export const activity = server()
export const serviceCenter = server()
export const voucherPartner = server()
export const platform = server()
/** One address for all operations: each is a path here, taken from the header `service`. */
export const meal = server()

/** The fields of a request. Form fields arrive as texts, those of a JSON body with their type. */
export const form = <Fields extends object = Record<string, string>>(c: Call) => c.var.body as Partial<Fields>

export const ok = <Data>(c: Call, data?: Data, message = '操作成功') =>
  c.json({ code: 200, success: true, data: data ?? null, message } satisfies ApiEnvelope<Data | null>)

/** The same from services that write the code as a text. */
export const okText = <Data>(c: Call, data?: Data, message = '操作成功') =>
  c.json({ code: '200', success: true, data: data ?? null, message } satisfies ApiEnvelope<Data | null>)

export const refuse = (c: Call, message: string, code: number | string = 500) =>
  c.json({ code, success: false, data: null, message } satisfies ApiEnvelope & { data: null })

/** The same from services that leave `success` out: their code says it all. */
export const refuseByCode = (c: Call, message: string, code: number | string) =>
  c.json({ code, data: null, message })

/** Knows the user when he is signed in, and lets guests through. */
export const userOf = (c: Call) => c.var.world.users.byToken(c.req.header('authorization'))

/** The same in the live portal, which has tokens of its own. */
const liveUserOf = (c: Call) =>
  c.var.world.liveSignIns.userOf(c.req.header('authorization')?.replace('Bearer ', ''))

/** His account there, behind `liveSignedIn`. */
export const liveAccountOf = (c: Call) => c.var.world.liveAccounts.of(c.var.user)

const onlyFor =
  (find: (c: Call) => User | undefined, code: number): Middleware =>
  async (c, next) => {
    const user = find(c)
    if (!user) return refuse(c, '登录已失效，请重新登录', code)
    c.set('user', user)
    await next()
  }

/** Each lets only those through who are signed in to its server, as `c.var.user`. */
export const signedIn = onlyFor(userOf, 1011004)
/** The server of scanned orders has a code of its own for it. */
export const scanSignedIn = onlyFor(userOf, 401)
export const liveSignedIn = onlyFor(liveUserOf, 1011004)
export const promotionSignedIn = onlyFor(
  (c) => c.var.world.promotionSignIns.userOf(c.req.header('authorization')),
  1011006,
)
export const mealSignedIn = onlyFor((c) => c.var.world.mealSignIns.userOf(c.req.header('token')), 1011008)

/** What servers have agreed to, by who asked for it and the key of his request; nothing where they have refused. */
const agreed = recordsOf(() => new Map<string, Promise<object | undefined>>())

/**
 * Stands behind `signedIn`, for what is asked for again because its answer got lost: the same key gets the same answer,
 * and nothing is done twice. What was refused is looked at anew.
 */
export const once: Middleware = async (c, next) => {
  const key = c.req.header('idempotency-key')
  if (!key) return next()
  const answers = agreed(c.var.world)
  const place = `${c.var.user?.userId} ${c.req.path} ${key}`
  const former = answers.get(place)
  async function answer() {
    const before = await former
    if (before) return before
    await next()
    const own = (await c.res.clone().json()) as { success?: boolean }
    return own.success ? own : undefined
  }
  // Whoever asks again meanwhile waits for this answer.
  const answering = answer()
  answers.set(place, answering)
  const given = await answering
  if (given) return c.json(given)
}

/** A page of a list in the shape {list, pageNum, pages, hasNextPage}. */
export function listPage<Row>(rows: Row[], pageNum: number | string = 1, pageSize: number | string = 10) {
  const [page, size] = [Number(pageNum) || 1, Number(pageSize) || 10]
  const pages = Math.ceil(rows.length / size)
  return {
    list: rows.slice((page - 1) * size, page * size),
    pageNum: page,
    pageSize: size,
    pages,
    total: rows.length,
    hasNextPage: page < pages,
    nextPage: page < pages ? page + 1 : 0,
  }
}

/** The same in the shape {records, total, size, current, pages}. */
export function recordsPage<Row>(rows: Row[], current: number | string = 1, size: number | string = 10) {
  const { list: records, total, pageNum, pageSize, pages } = listPage(rows, current, size)
  return { records, total, size: pageSize, current: pageNum, pages }
}

/** The same in the shape {rows, totalPage, total}. */
export function rowsPage<Row>(all: Row[], pageNum: number | string = 1, pageSize: number | string = 10) {
  const { list: rows, pages: totalPage, total } = listPage(all, pageNum, pageSize)
  return { rows, totalPage, total }
}
