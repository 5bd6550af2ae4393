import { expect, it } from 'vitest'
import { letPaint, sign } from '../../../tests/sign'
import { openApp } from '../../../tests/openApp'
import { askSignature } from './askSignature'

it('gives the address of a signature, which a lost network does not take away', async () => {
  const { tap, see, gone, pull, requests } = await openApp('/pages_login/agree', { as: 'shopper' })
  letPaint()
  const signature = askSignature()
  expect(await see('完成')).toHaveProperty('disabled', true)
  await sign()
  pull('断开网络')
  await tap('完成')
  await see('上传失败')
  pull('网络恢复正常')
  await tap('完成')
  expect(await signature).toMatch(/^\/files\/uploads\//)
  await gone('请签名')
  expect(requests.filter(({ path }) => path.endsWith('newUpload'))).toHaveLength(2)
})
