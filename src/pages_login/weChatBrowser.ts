import { appConfig } from '@/common/settings'
import { dropStored, getStored, setStored } from '@/common/stored'

declare module '@/common/stored' {
  interface Stored {
    /** Comes back from WeChat with the person whom this browser has sent there, and with nobody else. */
    weChatState: string
  }
}

/** The mall's web site can stand within WeChat. */
export const isWeChatBrowser = () => /micromessenger/i.test(navigator.userAgent)

/** Sends the person to WeChat's own page, which sends him back to this address with a code. */
export function authorizeInWeChat() {
  const state = crypto.randomUUID()
  setStored('weChatState', state)
  const asked = new URLSearchParams({
    appid: appConfig.wxwebappid,
    redirect_uri: `${location.origin}/pages_login/byTelAndPsd`,
    response_type: 'code',
    scope: 'snsapi_userinfo',
    state,
  })
  location.assign(`${appConfig.weChatAuthorize}?${asked}#wechat_redirect`)
}

export function isOwnState(state: string | undefined) {
  const own = getStored('weChatState')
  dropStored('weChatState')
  return Boolean(own) && own === state
}
