import { openPaths } from '../../src/common/api/openPaths'
import { count, oneOf, unused } from '../accepts'
import { invitationPosters } from '../invitationPictures'
import { picture } from '../pictures'
import { type Call, form, json, mall, mall2, ok, refuse, signedIn } from '../servers'

/** Codes for share posters. A phone's camera opens their page in this app. */

mall2.post(openPaths.content.getShareChoice, unused({ activityKeyword: oneOf('shareChoice') }), (c) =>
  ok(c, c.var.world.shareChoice),
)

function code(c: Call) {
  const { page, scene = '', shareScene } = form(c)
  if (!page) return refuse(c, '页面不存在')
  const codeOf = (query: string) => ok(c, picture.code(new URL(`/${page}?${query}`, c.req.url).href))
  if (!shareScene) return codeOf(`scene=${encodeURIComponent(scene)}`)
  const key = crypto.randomUUID().slice(0, 8)
  c.var.world.shareKeys.set(key, scene)
  return codeOf(`productType=3&scene=${key}`)
}
mall2.post(openPaths.content.getShareCode, unused({ width: count }), code)
mall.post('/api/common/xcx/getXcxQRCode', unused({ width: count }), code)
mall.post('/api/live/liveShareCode', json, unused({ width: count, envVersion: oneOf('release') }), code)

/** Invitation posters. Their code contains the inviter besides the app's own parameters. */
mall.post('/api/xcx/createXcxQRCode', signedIn, unused({ width: count }), (c) => {
  const { userId, page = '', scene } = form(c)
  const { user } = c.var
  if (userId !== user.userId) return refuse(c, '登录账号不一致')
  const invitation = encodeURIComponent(`${scene}&uid=${userId}`)
  const link = new URL(`/${page}?scene=${invitation}`, c.req.url).href
  return ok(
    c,
    invitationPosters(user.nickname, link).map((pic) => ({ pic })),
  )
})
