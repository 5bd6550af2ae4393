import { Capacitor, registerPlugin } from '@capacitor/core'
import { toast } from '../feedback/feedback'
import { failureText, isMissing, isUnsupported } from './failure'
import { withFileOrAddress } from './files'
import { hasPhone, simulatedBy } from './simulated/standIn'

/**
 * Content that WeChat can share: a picture, a link, or a card that opens a page of a mini program. The plugin receives
 * the picture as the path of a file or as an address on a server.
 */
export type WeChatContent =
  | { kind: 'picture'; picture: string }
  | { kind: 'link'; title: string; text?: string; picture: string; url: string }
  | { kind: 'card'; title: string; picture: string; miniProgram: MiniProgram }

export interface MiniProgram {
  /** The account of the mini program: "gh_…". */
  id: string
  path: string
  /** Opens where the mini program cannot. */
  webUrl?: string
}

/**
 * The phone's WeChat. Provided by a native plugin of its own (docs/phone.md). `cancelled`: the user has not shared the
 * content. Calls fail with the code `UNAVAILABLE` when WeChat is not installed.
 */
export interface WeChatPlugin {
  share(to: { scene: 'chat' | 'moments' } & WeChatContent): Promise<{ cancelled?: boolean } | void>
  launchMiniProgram(program: MiniProgram): Promise<void>
}

const weChat = /* @__PURE__ */ registerPlugin<WeChatPlugin>('WeChat', {
  web: simulatedBy(async () => (await import('./simulated/weChat')).simulatedWeChat),
})

export const hasWeChat = () => hasPhone() && Capacitor.isPluginAvailable('WeChat')

/** Shares to a chat or to Moments. Shows a message when WeChat is not available. */
export async function shareToWeChat(
  scene: 'chat' | 'moments',
  content: WeChatContent,
): Promise<'shared' | 'cancelled' | { failed: string }> {
  const share = (picture: string) => weChat.share({ scene, ...content, picture })
  const { picture } = content
  try {
    const isFile = Capacitor.isNativePlatform() && picture
    const result = await (isFile ? withFileOrAddress(picture, share) : share(picture))
    return result?.cancelled ? 'cancelled' : 'shared'
  } catch (error) {
    const failed = failureText(error, '分享失败')
    if (isUnsupported(error)) void toast(failed)
    return { failed }
  }
}

/** Opens a mini program. "missing": WeChat is not installed. */
export async function launchMiniProgram(program: MiniProgram): Promise<'opened' | 'missing' | 'failed'> {
  try {
    await weChat.launchMiniProgram(program)
    return 'opened'
  } catch (error) {
    return isMissing(error) ? 'missing' : 'failed'
  }
}
