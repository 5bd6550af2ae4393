import { picture } from '../pictures'
import { form, mall, ok, refuse, type Call } from '../servers'

/** Codes for share posters. What a phone's camera reads from one opens its page in this app. */

mall.post('/api/common/activity/setting', (c) => ok(c, c.var.world.shareChoice))

function code(c: Call) {
  const { page, scene = '', shareScene } = form(c)
  if (!page) return refuse(c, '页面不存在')
  const codeOf = (query: string) => ok(c, picture.code(new URL(`/${page}?${query}`, c.req.url).href))
  if (!shareScene) return codeOf(`scene=${encodeURIComponent(scene)}`)
  const key = crypto.randomUUID().slice(0, 8)
  c.var.world.shareKeys.set(key, scene)
  return codeOf(`productType=3&scene=${key}`)
}
mall.post('/api/common/xcx/getXcxQRCode', code)
mall.post('/api/live/liveShareCode', code)
