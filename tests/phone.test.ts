import { Capacitor } from '@capacitor/core'
import { fireEvent } from '@testing-library/vue'
import { expect, it, vi } from 'vitest'
import {
  hasPermission,
  hideKeyboard,
  keyboard,
  openAddress,
  openAppSettings,
  payWithAlipay,
  payWithWeChat,
  pressBack,
  previewPictures,
  requestPermission,
  scanCode,
  startPush,
  topPage,
  willChoose,
} from '@/kit'
import { unifiedPay } from '@/components/payment/paymentProviders'
import { addBills, alipayOrder, weChatOrder, type Bill } from '../backend/switches/payments'
import { openApp } from './openApp'

const page = '/pages_other/noNetwork'

it('pays with the simulated phone, and notifies the server', async () => {
  const settle = vi.fn<Bill['settle']>()
  addBills((_, order) =>
    order.includes('order-1') ? { title: '山海鲜生', amount: '12.00', settle } : undefined,
  )
  const { see, tap, gone } = await openApp(page)
  const order = alipayOrder('order-1')
  const payment = payWithAlipay(order)
  await see('12.00')
  await tap('支付')
  expect(await payment).toBe('paid')
  expect(settle).toHaveBeenCalledWith('success')
  await gone('支付宝')

  willChoose('取消', '支付失败')
  expect(await payWithAlipay(order)).toBe('cancelled')
  expect(await payWithAlipay(order)).toEqual({ failed: '支付失败' })

  // The order has been paid in the meantime, so the payment is refunded.
  settle.mockReturnValue('订单已支付')
  willChoose('支付', '支付')
  expect(await payWithWeChat(weChatOrder('order-1'))).toEqual({ failed: '订单已支付' })
  const changed = { ...weChatOrder('order-1'), noncestr: '1' }
  expect(await payWithWeChat(changed)).toEqual({ failed: '支付参数有误' })
})

it('offers no payment method whose plugin is missing in this build', async () => {
  const { services } = await openApp(page, { as: 'shopper' })
  vi.spyOn(Capacitor, 'isPluginAvailable').mockReturnValue(false)
  const offered = await unifiedPay()(services).listChannels()
  expect(offered.map(({ name }) => name)).toEqual(['银行卡快捷支付'])
})

it("does not start Google's push service in a build without its key", async () => {
  vi.spyOn(Capacitor, 'isNativePlatform').mockReturnValue(true)
  vi.spyOn(Capacitor, 'getPlatform').mockReturnValue('android')
  const events = { registered: vi.fn(), received: vi.fn(), opened: vi.fn() }
  // Without the key, the plugin throws here, and crashes the whole app on a phone.
  await expect(startPush(events)).resolves.toBeTypeOf('function')
})

it('previews the tapped picture until it is tapped again or closed', async () => {
  const { see, tap, gone, pass } = await openApp(page)
  const looked = previewPictures(['/1.png', '/2.png', '/3.png'], 1)
  const index = await see('2 / 3')
  const picture = index.parentElement!.querySelector('.van-image-preview__image')!
  const touch = { clientX: 9, clientY: 9 }
  await fireEvent.touchStart(picture, { touches: [touch] })
  await fireEvent.touchEnd(picture, { touches: [] })
  await pass(1000)
  await gone('2 / 3')
  await looked

  const lookedAgain = previewPictures(['/1.png', '/2.png'])
  await see('查看图片')
  await tap('关闭')
  await pass(1000)
  await lookedAgain
})

it('remembers permissions until the user changes them in the settings', async () => {
  const { tap, see } = await openApp(page, { stored: { playedPhone: { permissions: {} } } })
  const answers: unknown[] = []
  const ask = async (choice: string) => {
    const answer = requestPermission('CAMERA')
    await tap(choice)
    answers.push(await answer)
  }
  await ask('拒绝')
  await ask('拒绝且不再询问')
  answers.push(await requestPermission('CAMERA'))
  expect(answers).toEqual(['refused', 'refusedForGood', 'refusedForGood'])

  const events: string[] = []
  topPage()?.listeners.hide.add(() => events.push('hide'))
  topPage()?.listeners.show.add(() => events.push('show'))
  const settings = openAppSettings()
  await see('允许此应用访问')
  await tap('相机')
  await tap('返回应用')
  await settings
  expect(events).toEqual(['hide', 'show'])
  expect(await hasPermission('CAMERA')).toBe(true)
})

it('tracks the keyboard by the focused field', async () => {
  const { see } = await openApp(page)
  void scanCode(topPage())
  ;(await see('二维码内容')).focus()
  expect(keyboard.open).toBe(true)
  hideKeyboard()
  expect(keyboard.open).toBe(false)
})

it.each([
  { address: 'javascript:alert(1)', opens: false },
  { address: 'file:///etc/passwd', opens: false },
  { address: 'alipays://pay', opens: false },
  { address: 'weixin://pay', schemes: ['weixin'], opens: true },
  { address: 'https://bank.example/pay', opens: true },
  { address: '', opens: false },
])('opens $address outside the app: $opens', async ({ address, schemes, opens }) => {
  await openApp(page)
  vi.stubGlobal('open', () => ({}))
  if (schemes) willChoose('打开')
  expect(await openAddress(address, schemes)).toBe(opens)
})

it('accepts a code as text where there is no camera, and returns nothing after a back press', async () => {
  const { fill, tap, see } = await openApp(page)
  const scanned = scanCode(topPage())
  await fill('二维码内容', '{"orderId":"7"}')
  await tap('确定')
  expect(await scanned).toBe('{"orderId":"7"}')

  const left = scanCode(topPage())
  await see('二维码内容')
  pressBack()
  expect(await left).toBeUndefined()
})
