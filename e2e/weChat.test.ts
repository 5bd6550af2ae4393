import { it } from 'vitest'
import { walk } from './walk'

it('signs a new user in by WeChat, and binds the phone number', async () => {
  const { open, tap, fill, see, at } = await walk()
  await open('/pages_login/index')
  await tap('登录代表您已详细阅读')
  await tap('已阅读并同意')
  await tap('微信登录')
  await tap('允许')
  await at('/pages_login/codelogin')
  await see('小鱼')
  await fill('请输入手机号', '13912345678')
  await tap('获取验证码')
  await tap(/【TavixAI】验证码 \d{6}/)
  await tap(/^登录$/)
  await at('/pages/home')
  await tap('我的')
  await see('小鱼')
})
