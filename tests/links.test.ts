import { expect, it } from 'vitest'
import { openLinkItem } from '@/common/links'
import { willChoose } from '@/kit'
import { openApp } from './openApp'

const link = { typeContent: '', skip: '', description: '' }
const homeLink = {
  id: '1',
  image_url: '',
  title: '',
  type_content: '',
  skip: '',
  description: '',
  url: '',
  cmd_parameter: '',
  cmd_android: 0 as const,
}

it.each([
  [{ type: 120, skip: '/pages_goods/comment?id=3' }, '/pages_goods/comment?id=3'],
  [{ type: 121, description: '<p>好</p>' }, '/pages_goods/ownPage'],
  [{ type: 122, typeContent: '9' }, '/pages_other/shop?shopId=9'],
  [{ type: 123, typeContent: '4', skip: '茶&酒' }, '/pages_one/seeding?id=4&name=%E8%8C%B6%26%E9%85%92'],
  [{ type: 124, typeContent: '7' }, '/pages_goods/detail?id=7'],
  [{ type: 127, typeContent: '62' }, '/pages_goods/HotSelling'],
  [{ type: 127, typeContent: '61' }, '/pages_goods/UpNew'],
  [{ type: 127, typeContent: '5', skip: '/pages_goods/comment' }, '/pages_goods/comment'],
  [{ type: 999, skip: '/pages_goods/comment' }, '/pages_login/agree'],
])('opens %o', async (item, address) => {
  const { services, at, stack } = await openApp('/pages_login/agree')
  await openLinkItem(services, { ...link, ...item })
  await at(address)
  expect(stack().at(-1)).toBe(address)
})

it('opens web addresses and mini programs outside the app, and rejects other addresses', async () => {
  const { services, see, tap, gone, pass } = await openApp('/pages_login/agree')
  await openLinkItem(services, { ...link, type: 126, typeContent: 'javascript:alert(1)' })
  await see('打开链接失败')
  await pass(2000)
  await gone('打开链接失败')
  void openLinkItem(services, { ...link, type: 125, typeContent: 'aB%2F9=', skip: 'query=id%3D1' })
  await see('weixin://dl/business/?t=aB%2F9=&query=id%3D1')
  await tap('未安装此应用')
  await see('跳转失败')
})

it('launches mini programs from the home tab', async () => {
  const { services, see } = await openApp('/pages_login/agree')
  const program = { ...homeLink, action_type: 125 as const, url: 'gh_1' }
  await openLinkItem(services, program)
  await see('暂不开放此功能')
  willChoose('未安装微信')
  await openLinkItem(services, { ...program, skip: 'pages/index' })
  await see('该功能需要安装微信才能使用')
})

it("requests a sign-in before it opens a members' area", async () => {
  const { services, see, pass, at, requests } = await openApp('/pages_login/agree')
  await openLinkItem(services, { ...homeLink, action_type: 120, type_content: 'catering' })
  await see('还未登录哦,请先登录!')
  await pass(2000)
  await at('/pages_login/index')
  expect(requests.some(({ path }) => path.includes('meal'))).toBe(false)
})
