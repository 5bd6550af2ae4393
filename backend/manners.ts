import { matchedRoutes } from 'hono/route'
import {
  json,
  mall,
  mall2,
  meal,
  portal,
  promotion,
  promotionProxy,
  refuse,
  refuseByCode,
  voucherPartner,
  type Call,
} from './servers'

/** Rules that a server applies to every request before routing. */

for (const server of [mall, mall2, promotion, voucherPartner]) {
  server.use(async (c, next) => {
    const { body, cipher } = c.var
    const signature = Object.keys(body).length ? cipher.sign(body) : ''
    if ((c.req.header('x-signature') ?? '') !== signature) return refuse(c, '签名错误', 401)
    await next()
  })
}

for (const server of [mall, mall2]) {
  server.use(async (c, next) => {
    const handlers = matchedRoutes(c).filter(({ method }) => method === 'POST')
    const takesJson = handlers.some(({ handler }) => handler === json)
    const isJson = c.req.header('content-type')?.startsWith('application/json') ?? false
    if (handlers.length && isJson !== takesJson) {
      console.warn(
        `The stand-in has refused ${c.req.path}: its body must be ${takesJson ? 'JSON' : 'a form'}`,
      )
      return refuse(c, '请求格式有误', 415)
    }
    await next()
  })
}

portal.use(async (c, next) => {
  const isApp = c.req.header('os') === 'wx' && c.req.header('env') === 'prod'
  if (!isApp || c.req.header('appId') !== c.var.settings.APP_PORTAL_APP_ID)
    return refuse(c, '应用未授权', 403)
  await next()
})

voucherPartner.use(async (c, next) => {
  if (c.req.header('authorization') !== `Bearer ${c.var.settings.APP_VOR_TOKEN}`)
    return refuse(c, '合作方未授权', 403)
  await next()
})

for (const server of [promotion, promotionProxy]) {
  server.use(async (c, next) => {
    const isOpen = c.req.path.includes('/common')
    if (c.var.world.conditions.promotionSuspended && !isOpen) return refuseByCode(c, '账号已暂停使用', '-101')
    await next()
  })
}

meal.use(async (c, next) => {
  for (const [name, value] of Object.entries(c.env.given ?? {})) c.set(name as keyof Call['var'], value)
  await next()
})
