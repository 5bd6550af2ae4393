import { expect, it } from 'vitest'
import { addressOf } from '@/kit'
import { openApp } from '../../../tests/openApp'

it('lists the goods of a category, and retries a failed page', async () => {
  const name = JSON.stringify({ name: '肉禽蛋奶', id: 103 })
  const { see, tap, flipSwitch, reachBottom, at, stack } = await openApp(
    addressOf('/pages_goods/classify/zone', { name }),
  )
  await see('肉禽蛋奶')
  await see('滩羊肋排')
  flipSwitch('断开网络')
  reachBottom()
  await see('加载失败，点击重试')
  flipSwitch('网络恢复正常')
  await tap('加载失败，点击重试')
  await see('没有更多了')
  await tap('五谷虫草鸡蛋')
  await at('/pages_goods/detail')
  expect(stack().at(-1)).toMatch(/\?id=\d+&salesModeId=null&productType=0$/)
})
