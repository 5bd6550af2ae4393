import { expect, it } from 'vitest'
import { openPaths } from '@/common/api/openPaths'
import { openApp } from '../../tests/openApp'

it('shows the text selected by a link, and links to the others', async () => {
  const { see, tap, page } = await openApp('/pages_document/serviceAgreement?type=Third')
  await see('《第三方信息共享清单》')
  await see('快递公司')
  await tap('查看其它规则')
  await see('请选择你要查看的内容')
  const offered = [...page().querySelectorAll('[role="radio"]')].map((label) => label.textContent?.trim())
  expect(offered).toEqual([
    '《VozodIVA用户注册服务协议》',
    '《VozodIVA商家用户服务协议》',
    '《VozodIVA隐私政策》',
    '《VozodIVA用户交易纠纷处理机制》',
    '《个人信息收集清单》',
  ])
  await tap('《VozodIVA隐私政策》')
  await tap('确定')
  await see('一、我们收集的信息')
})

it('offers the other texts, also after a failed request', async () => {
  const { see, tap, page } = await openApp('/pages_document/foodSafetyRegulations?type=third', {
    lost: [openPaths.content.getAgreement],
  })
  await tap('重新加载')
  await see('《食品安全违法行为制止及报告制度》')
  await tap('查看其它规则')
  await see('请选择你要查看的内容')
  const offered = [...page().querySelectorAll('[role="radio"]')].map((label) => label.textContent?.trim())
  expect(offered).toEqual(['《App食品安全事故处理制度》', '《食品安全投诉处理制度》'])
})

it('retries a text that failed to load', async () => {
  const { see, tap, flipSwitch } = await openApp('/pages_login/index')
  flipSwitch('断开网络')
  await tap('《隐私政策》')
  await see('暂无网络，请稍后再试')
  flipSwitch('网络恢复正常')
  await tap('重新加载')
  await see('一、我们收集的信息')
})
