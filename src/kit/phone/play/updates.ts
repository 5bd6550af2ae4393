import { restartApp } from '../quit'
import type { UpdatesPlugin } from '../updates'
import { setPlayedPhone } from './phone'
import { play } from './play'

export const playedUpdates: UpdatesPlugin = {
  async installApp({ version }) {
    const agreed = await play('安装应用', { 安装: true, 取消: false }, { text: `TavixAI智能商城 ${version}` })
    if (!agreed) return
    setPlayedPhone({ installed: version })
    restartApp()
  },
  // A browser has the newest pages as they are.
  async installResources() {},
}
