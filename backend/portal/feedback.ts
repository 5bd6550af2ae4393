import type { reportsApi } from '../../src/common/api/reports'
import { form, liveSignedIn, ok, portal, refuse } from '../servers'

/** What does not play as it should. It stands with what people tell the mall. */
portal.post('/portal/feedback/addFeedback', liveSignedIn, (c) => {
  type Sent = Parameters<ReturnType<typeof reportsApi.addFeedback>>[0]
  const { accountPhone: phone = '', content = '', type = '', imageList = [] } = form<Sent>(c)
  if (!/^1[3-9]\d{9}$/.test(phone)) return refuse(c, '请输入正确的手机号码')
  const { feedback } = c.var.world
  const key = c.req.header('idempotency-key')
  if (key && feedback.some((each) => each.key === key)) return ok(c)
  const { userId } = c.var.user
  feedback.push({ userId, type, problem: type, details: content, phone, pictures: imageList, key })
  return ok(c)
})
