import Apple from '~icons/ph/apple-logo-fill'
import WeChat from '~icons/ph/wechat-logo-fill'
import { appName } from '../../appName'
import { openLazyLayer } from '../../loadCode'
import type { AccountsPlugin, AppleAccount, CarrierAccount, WeChatAccount } from '../accounts'
import { osName } from '../os'
import { simulate, type SimulationDetails } from './simulate'

/** The stand-in backend plays WeChat, Apple and the carrier too: it vouches for their customer to the mall. */
async function accountWith<Account>(service: string) {
  const reply = await fetch(`/switches/accounts/${service}`, { method: 'POST' })
  return (await reply.json()) as Account
}

async function requestAccount<Account>(service: string, title: string, look: SimulationDetails) {
  const answer = await simulate(title, { 允许: 'yes', 授权失败: 'no', 取消: 'cancelled' }, look)
  if (answer !== 'yes') return { cancelled: answer === 'cancelled' }
  return { account: await accountWith<Account>(service) }
}

export const simulatedAccounts: AccountsPlugin = {
  listWays: async () => ({
    ways: ['weChat', ...(osName() === 'ios' ? (['apple'] as const) : []), 'carrier'],
  }),
  askWeChat: () =>
    requestAccount<WeChatAccount>('weChat', '微信登录', {
      text: `“${appName}”申请获取你的昵称和头像`,
      colour: '#07c160',
      icon: WeChat,
      otherApp: true,
    }),
  askApple: () =>
    requestAccount<AppleAccount>('apple', '通过Apple登录', {
      text: `使用你的Apple账户登录“${appName}”`,
      colour: '#1c1c1e',
      icon: Apple,
    }),
  async askCarrier(page) {
    const { number, ...account } = await accountWith<CarrierAccount & { number: string }>('carrier')
    const answer = await openLazyLayer(
      undefined,
      () => import('./CarrierPage.vue'),
      { ...page, number },
      'cancelled',
    )
    return answer === 'signedIn' ? { account } : { cancelled: answer === 'cancelled' }
  },
}
