import { expect, it } from 'vitest'
import { willChoose } from '@/kit'
import { readPassphrase } from '@/common/sharing/passphrase'
import { openApp } from '../../../../../tests/openApp'

const detail = '/pages/subPackage/Zemla/newsDetail'
const journey = '一个苹果的旅程：从枝头到你家只要四十八小时'

it('shares an article by a passphrase that opens it', async () => {
  const { see, tap, requests } = await openApp(`${detail}?scene=id%3D701`, { as: 'shopper' })
  await see(journey)
  await tap('分享')
  await see('分享到')
  willChoose('打开')
  await tap('朋友圈')
  await tap('确定')
  await see('口令已复制')
  expect(readPassphrase(await navigator.clipboard.readText())).toBe(`${detail}?id=701`)
  const code = requests.find(({ path }) => path.endsWith('/liveShareCode'))
  expect(JSON.parse(code?.body ?? '{}')).toMatchObject({ scene: 'id=701', width: 80 })
})

it('copies nothing when the user denies access to the clipboard', async () => {
  const { see, tap, gone } = await openApp(`${detail}?id=701`, { as: 'shopper' })
  await see(journey)
  await tap('分享')
  await tap('朋友圈')
  await tap('取消')
  await gone('口令已复制')
  await see('分享到')
})

it('requires a sign-in before sharing', async () => {
  const { see, tap, at, pass } = await openApp(`${detail}?id=701`)
  await see(journey)
  await tap('分享')
  await see('还未登录哦,请先登录!')
  await pass(2000)
  await at('/pages_login/index')
})
