import { appConfig } from '@/common/settings'
import { dropStored, getStored, setStored } from '@/common/stored'

declare module '@/common/stored' {
  interface Stored {
    /** The OAuth state. It ensures that a returned code belongs to a sign-in started in this browser. */
    weChatState: string
  }
}

/**
 * Opens WeChat's authorization page, which redirects to this address with a code. It asks for the user's consent only
 * with the scope `snsapi_userinfo`.
 */
export function authorizeInWeChat(scope: 'snsapi_userinfo' | 'snsapi_base') {
  const state = [...crypto.getRandomValues(new Uint32Array(4))].join('')
  setStored('weChatState', state)
  const params = new URLSearchParams({
    appid: appConfig.wxwebappid,
    redirect_uri: `${location.origin}/pages_login/byTelAndPsd`,
    response_type: 'code',
    scope,
    state,
  })
  location.assign(`${appConfig.weChatAuthorize}?${params}#wechat_redirect`)
}

/** Returns the state sent to WeChat, once. */
export function takeWeChatState() {
  const state = getStored('weChatState')
  dropStored('weChatState')
  return state
}
