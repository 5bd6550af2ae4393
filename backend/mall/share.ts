import { picture } from '../pictures'
import { form, mall, ok, refuse, type Call } from '../servers'

/** Codes for share posters. What a phone reads from one is the address of its page. */

mall.post('/api/common/activity/setting', (c) => ok(c, 0))

function code(c: Call) {
  const { page, scene = '', shareScene } = form(c)
  if (!page) return refuse(c, '页面不存在')
  if (!shareScene) return ok(c, picture.code(`/${page}?scene=${encodeURIComponent(scene)}`))
  const key = crypto.randomUUID().slice(0, 8)
  c.var.world.shareKeys.set(key, scene)
  return ok(c, picture.code(`/${page}?productType=3&scene=${key}`))
}
mall.post('/api/common/xcx/getXcxQRCode', code)
mall.post('/api/live/liveShareCode', code)
