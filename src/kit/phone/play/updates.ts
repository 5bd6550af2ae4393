import { restartApp } from '../quit'
import type { UpdatesPlugin } from '../updates'
import { playedPhone, setPlayedPhone } from './phone'
import { play } from './play'

export const playedUpdates: UpdatesPlugin = {
  async installApp({ version }) {
    const agreed = await play('安装应用', { 安装: true, 取消: false }, { text: `TavixAI智能商城 ${version}` })
    if (!agreed) return
    setPlayedPhone({ version: { ...playedPhone().version, name: version } })
    restartApp()
  },
  async installResources({ version }) {
    setPlayedPhone({ version: { ...playedPhone().version, code: version } })
  },
}
