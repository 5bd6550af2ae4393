import type { openApp } from './openApp'

/** Signs in on the login page by phone number and password. The default is the shopper's number. */
export async function signIn(
  { fill, tap, page }: Awaited<ReturnType<typeof openApp>>,
  phone = '13800000001',
) {
  await fill('请输入手机号', phone)
  await fill('请输入密码', 'tavix123')
  await tap('同意协议')
  await tap('已阅读并同意')
  await tap(page().querySelector('.submit-button')!)
}
