import { beforeEach, expect, it, vi } from 'vitest'
import { getLocation, openAddress, payWithAlipay, shareToWeChat } from '@/kit'
import { unifiedPay } from '@/components/payment/paymentProviders'
import { openApp } from './openApp'

/** A browser simulates a phone only with the stand-in backend. */
beforeEach(() => {
  vi.stubEnv('APP_BASE_URL', 'https://mall.example')
  return () => vi.unstubAllEnvs()
})

it('offers only payment methods that work in a browser, and reports unsupported features', async () => {
  const { services, see } = await openApp('/pages_other/noNetwork', { as: 'shopper' })
  const offered = await unifiedPay()(services).listChannels()
  expect(offered.map(({ name }) => name)).toEqual(['银行卡快捷支付'])

  const lacking = { failed: '浏览器不支持此功能，请在App中使用' }
  expect(await payWithAlipay('order-1')).toEqual(lacking)
  expect(await shareToWeChat('chat', { kind: 'picture', picture: '' })).toEqual(lacking)
  await see(lacking.failed)
  expect(await openAddress('weixin://pay', ['weixin'])).toBe(false)
})

it('returns no simulated location', async () => {
  await openApp('/pages_other/noNetwork')
  expect(await getLocation()).toBeUndefined()
})

it.each([
  ['/pages_service/customer', '浏览器不支持此功能，请在App中使用'],
  ['/pages_live_app/live_room?no=880101&ownerId=L5001', '浏览器不支持直播，请在App中观看'],
])('says that a browser lacks the service of a page: %s', async (page, reason) => {
  const { see } = await openApp(page, { as: 'shopper' })
  await see(reason)
})
