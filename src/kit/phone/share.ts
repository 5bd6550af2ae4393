import { Capacitor, registerPlugin } from '@capacitor/core'
import { toast } from '../feedback/feedback'
import { failureText, isUnsupported } from './failure'
import { simulate } from './simulated/simulate'
import { hasPhone, isSimulated, simulatedBy } from './simulated/standIn'

/** Shares a text, a link or pictures with another app that the user chooses. Returns whether it was shared. */
export async function share(content: { title?: string; text?: string; url?: string; files?: string[] }) {
  if (!hasPhone() && !navigator.share) {
    void toast('当前浏览器不支持分享')
    return false
  }
  try {
    if (isSimulated() && !navigator.share) {
      const text = [content.title, content.text, content.url].filter(Boolean).join('\n')
      return await simulate('分享到其他应用', { 发送: true, 取消: false }, { text, otherApp: true })
    }
    const { Share } = await import('@capacitor/share')
    await Share.share(content)
    return true
  } catch {
    return false
  }
}

/** Content that WeChat can share: a picture, a link, or a card that opens a page of a mini program. */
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

/** The phone's WeChat. Provided by a native plugin of its own (docs/phone.md). */
export interface WeChatPlugin {
  share(to: { scene: 'chat' | 'moments' } & WeChatContent): Promise<void>
  launchMiniProgram(program: MiniProgram): Promise<void>
}

const weChat = /* @__PURE__ */ registerPlugin<WeChatPlugin>('WeChat', {
  web: simulatedBy(async () => (await import('./simulated/weChat')).simulatedWeChat),
})

export const hasWeChat = () => hasPhone() && Capacitor.isPluginAvailable('WeChat')

/** Shares to a chat or to Moments. Shows a message when WeChat is not available; a cancelled share needs none. */
export async function shareToWeChat(
  scene: 'chat' | 'moments',
  content: WeChatContent,
): Promise<'shared' | { failed: string }> {
  try {
    await weChat.share({ scene, ...content })
    return 'shared'
  } catch (error) {
    const failed = failureText(error, '分享失败')
    if (isUnsupported(error)) void toast(failed)
    return { failed }
  }
}

/** Opens a mini program. Returns false when WeChat is not available. */
export async function launchMiniProgram(program: MiniProgram) {
  try {
    await weChat.launchMiniProgram(program)
    return true
  } catch {
    return false
  }
}
