import { addSwitches, switches } from './page'

/** Responses of WeChat, Apple and the carrier to an app that their customer has authorized. */
switches.post('/accounts/weChat', (c) => c.json(c.var.world.outsideAccounts.weChat()))

switches.post('/accounts/apple', (c) => {
  const { outsideAccounts } = c.var.world
  const userId = outsideAccounts.apple()
  return c.json({ userId, identityToken: outsideAccounts.prove(userId) })
})

switches.post('/accounts/carrier', (c) => {
  const { outsideAccounts } = c.var.world
  const { number } = outsideAccounts
  return c.json({ number, accessToken: outsideAccounts.prove(number), openId: `sim${number.slice(-4)}` })
})

/** WeChat's authorization page, which redirects back to the app with a code. */
switches.get('/accounts/authorize', (c) => {
  const { outsideAccounts } = c.var.world
  const { redirect_uri = '/', state = '' } = c.req.query()
  const back = new URL(redirect_uri, c.req.url)
  back.searchParams.set('code', outsideAccounts.prove(outsideAccounts.weChat().openId))
  back.searchParams.set('state', state)
  return c.redirect(back.href)
})

addSwitches('手机', [
  {
    label: '换一个微信号和Apple账号',
    run: ({ outsideAccounts }) => outsideAccounts.change(),
  },
  {
    label: '换一个本机号码',
    ask: '手机号',
    run({ outsideAccounts }, number) {
      if (!/^1[3-9]\d{9}$/.test(number)) return '手机号格式不正确'
      outsideAccounts.number = number
      return `本机号码现在是 ${number}`
    },
  },
])
