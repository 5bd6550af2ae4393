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
  const state = [...crypto.getRandomValues(new Uint32Array(4))].join('')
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

/** What went along when this browser sent the person to WeChat. It serves once. */
export function takeState() {
  const state = getStored('weChatState')
  dropStored('weChatState')
  return state
}
