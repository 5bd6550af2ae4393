import { form, json, mall, ok } from '../servers'

/** Content that the mall's staff can change without a new version of the app. */
mall.post('/api/common/listByCode', json, (c) => {
  const { code = [] } = form<{ code: string[] }>(c)
  return ok(
    c,
    c.var.world.configItems.filter(({ appCode }) => code.includes(appCode)),
  )
})
