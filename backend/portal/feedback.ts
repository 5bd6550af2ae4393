/*
 * Checks a playback report and adds it to the world's feedback under the signed-in user.
 */
import type { reportsApi } from '../../src/common/api/reports'
import { oneOf, text, unused } from '../accepts'
import { form, liveSignedIn, ownAccount, ok, once, portal, refuse } from '../servers'

/** Reports of playback problems, stored with the mall's other feedback. */

const fields = unused({ accountName: text, source: oneOf('app') })
portal.post('/portal/feedback/addFeedback', liveSignedIn, ownAccount('accountId'), fields, once, (c) => {
  type Sent = Parameters<ReturnType<typeof reportsApi.addFeedback>>[0]
  const { accountPhone: phone = '', content = '', type = '', imageList = [] } = form<Sent>(c)
  // The number needs eleven digits, starting with 1 and then 3 to 9. A missing phone becomes an
  // empty text and is refused here, before anything is stored.
  if (!/^1[3-9]\d{9}$/.test(phone)) return refuse(c, '请输入正确的手机号码')
  const { userId } = c.var.user
  // The portal sends one type, which fills both fields.
  c.var.world.feedback.push({ userId, type, problem: type, details: content, phone, pictures: imageList })
  return ok(c)
})
