import {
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
