import type { HttpBindings } from '@hono/node-server'
import { Hono, type Context, type MiddlewareHandler, type Next } from 'hono'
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
  /** The request's fields, whatever its encoding, without uploaded files. */
  body: Record<string, unknown>
  /** The fields that no route has read yet. */
  unread: Set<string>
  files: File[]
  /** A JSON body as sent: one request sends a bare id instead of an object. */
  text: string
  /** Set by `signedIn`. */
  user: User
}

export interface Environment {
  Variables: Variables
  /** `connection` exists behind a real HTTP server; `given` passes a request on to the server of the meal coupons. */
  Bindings: Partial<HttpBindings> & { given?: Variables }
}

export type Call = Context<Environment>
export type Middleware = MiddlewareHandler<Environment>

/**
 * Reports fields that the route of a successful request has not read. They may be misspelled, or a filter that the route
 * does not apply. In tests, the request also counts as refused. Elsewhere it does not, since it has been carried out.
 */
async function reportUnread(c: Call, next: Next) {
  await next()
  const [unread] = c.var.unread
  if (!unread || !c.var.world.conditions.checksFields) return
  const { success } = (await c.res.clone().json()) as { success?: boolean }
  if (!success) return
  console.warn(`Nothing in the stand-in reads the field ${unread} of ${c.req.path}`)
  if (process.env.VITEST) c.res = refuse(c, `参数有误：${unread}`)
}

/** Creates one of the mall's servers. Each area adds its routes in a file of its own; adding a route twice throws. */
function server() {
  const app = new Hono<Environment>()
  app.use(reportUnread)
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
/** The mall at its second address. Requests sent to the wrong one of the two fail, as on servers that differ. */
export const mall2 = server()
export const portal = server()
export const promotion = server()
export const promotionProxy = server()
export const agent = server()
export const activity = server()
export const serviceCenter = server()
export const voucherPartner = server()
export const platform = server()
/** One address for all operations. The header `service` becomes the path. */
export const meal = server()

/** Declares that a request to the mall has a JSON body. All others are forms. */
export const json: Middleware = (_, next) => next()

/** The fields of a request. Form fields are texts; those of a JSON body keep their type. */
export function form<Fields extends object = Record<string, string>>(c: Call) {
  const { body, unread } = c.var
  return new Proxy(body, {
    get(fields, name: string) {
      unread.delete(name)
      return fields[name]
    },
  }) as Partial<Fields>
}

export const ok = <Data>(c: Call, data?: Data, message = '操作成功') =>
  c.json({ code: 200, success: true, data: data ?? null, message } satisfies ApiEnvelope<Data | null>)

/** Like `ok`, for services that send the code as a text. */
export const okText = <Data>(c: Call, data?: Data, message = '操作成功') =>
  c.json({ code: '200', success: true, data: data ?? null, message } satisfies ApiEnvelope<Data | null>)

export const refuse = (c: Call, message: string, code: number | string = 500) =>
  c.json({ code, success: false, data: null, message } satisfies ApiEnvelope & { data: null })

/** Like `refuse`, for services that send no `success`, only a code. */
export const refuseByCode = (c: Call, message: string, code: number | string) =>
  c.json({ code, data: null, message })

/** The signed-in user, or undefined for guests. */
export const userOf = (c: Call) => c.var.world.users.byToken(c.req.header('authorization'))

/** Like `userOf`, for the live portal, which has its own tokens. */
const liveUserOf = (c: Call) =>
  c.var.world.liveSignIns.userOf(c.req.header('authorization')?.replace('Bearer ', ''))

/** The user's live account. The route must use `liveSignedIn`. */
export const liveAccountOf = (c: Call) => c.var.world.liveAccounts.of(c.var.user)

const ownIds =
  (idOf: (c: Call) => string) =>
  (...fields: string[]): Middleware =>
  async (c, next) => {
    const wrong = fields.filter((field) => String(form(c)[field]) !== idOf(c))[0]
    if (!wrong || !c.var.world.conditions.checksFields) return next()
    console.warn(`The stand-in has refused ${c.req.path} because of its field ${wrong}`)
    return refuse(c, `参数有误：${wrong}`)
  }

/**
 * Used after a sign-in for requests that contain the user's id in these fields, by which real servers identify the user.
 */
export const ownUser = ownIds((c) => c.var.user.userId)
/** Like `ownUser`, for the id of the user's live account. */
export const ownAccount = ownIds((c) => liveAccountOf(c).id)

const onlyFor =
  (find: (c: Call) => User | undefined, code: number): Middleware =>
  async (c, next) => {
    const user = find(c)
    if (!user) return refuse(c, '登录已失效，请重新登录', code)
    c.set('user', user)
    await next()
  }

/** Each requires a sign-in at its server and sets `c.var.user`. */
export const signedIn = onlyFor(userOf, 1011004)
/** The server of scanned orders uses another code for an expired sign-in. */
export const scanSignedIn = onlyFor(userOf, 401)
export const liveSignedIn = onlyFor(liveUserOf, 1011004)
export const promotionSignedIn = onlyFor(
  (c) => c.var.world.promotionSignIns.userOf(c.req.header('authorization')),
  1011006,
)
export const mealSignedIn = onlyFor((c) => c.var.world.mealSignIns.userOf(c.req.header('token')), 1011008)

/** Successful responses by user and idempotency key. Refusals are not stored. */
const agreed = recordsOf(() => new Map<string, Promise<object | undefined>>())

/**
 * Used after `signedIn` for requests that may be retried after a lost response: the same key returns the same response.
 */
export const once: Middleware = async (c, next) => {
  const key = c.req.header('idempotency-key')
  if (!key) return next()
  const answers = agreed(c.var.world)
  const place = `${c.var.user?.userId} ${c.req.path} ${key}`
  const previous = answers.get(place)
  async function answer() {
    const before = await previous
    if (before) {
      c.var.unread.clear()
      return before
    }
    await next()
    const own = (await c.res.clone().json()) as { success?: boolean }
    return own.success ? own : undefined
  }
  // A retry during the first request waits for its response.
  const answering = answer()
  answers.set(place, answering)
  const success = await answering
  if (success) return c.json(success)
}

/** A page of a list as {list, pageNum, pages, hasNextPage}. */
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

/** A page of a list as {records, total, size, current, pages}. */
export function recordsPage<Row>(rows: Row[], current: number | string = 1, size: number | string = 10) {
  const { list: records, total, pageNum, pageSize, pages } = listPage(rows, current, size)
  return { records, total, size: pageSize, current: pageNum, pages }
}

/** A page of a list as {rows, totalPage, total}. */
export function rowsPage<Row>(all: Row[], pageNum: number | string = 1, pageSize: number | string = 10) {
  const { list: rows, pages: totalPage, total } = listPage(all, pageNum, pageSize)
  return { rows, totalPage, total }
}
