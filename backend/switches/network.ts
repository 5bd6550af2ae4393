import { addSwitches } from './page'

addSwitches('网络与登录', [
  { label: '网络恢复正常', run: (world) => void Object.assign(world.conditions, { delay: 0, lost: false }) },
  { label: '每次回答慢 2 秒', run: (world) => void (world.conditions.delay = 2000) },
  { label: '断开网络', run: (world) => void (world.conditions.lost = true) },
  { label: '让所有登录失效', run: (world) => world.users.endSignIns() },
])
