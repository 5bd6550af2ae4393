import { form, json, mall, ok, once, refuse, userOf } from '../servers'

mall.post('/api/feedback/add', json, once, (c) => {
  const { details = '', phone = '', problem = '', type = '', url = '' } = form(c)
  if (!/^1[2-9]\d{9}$/.test(phone)) return refuse(c, '联系方式格式不正确')
  if (!problem) return refuse(c, '请选择反馈问题类型')
  const pictures = url.split(',').filter(Boolean)
  c.var.world.feedback.push({ userId: userOf(c)?.userId, type, problem, details, phone, pictures })
  return ok(c, null, '反馈成功')
})
