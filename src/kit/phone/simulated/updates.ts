import { restartApp } from '../quit'
import type { UpdatesPlugin } from '../updates'
import { setSimulatedPhone } from './phone'
import { simulate } from './simulate'

export const simulatedUpdates: UpdatesPlugin = {
  async installApp({ version }) {
    const agreed = await simulate(
      '安装应用',
      { 安装: true, 取消: false },
      { text: `TavixAI智能商城 ${version}` },
    )
    if (!agreed) return
    setSimulatedPhone({ installed: version })
    restartApp()
  },
}
