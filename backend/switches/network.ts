import { addSwitches } from './page'

addSwitches('网络', [
  {
    label: '网络恢复正常',
    run: (world) => void Object.assign(world.conditions, { delay: 0, lost: 'nothing' }),
  },
  { label: '每次回答慢 2 秒', run: (world) => void (world.conditions.delay = 2000) },
  { label: '断开网络', run: (world) => void (world.conditions.lost = 'requests') },
  { label: '请求能到，回答丢失', run: (world) => void (world.conditions.lost = 'answers') },
])

addSwitches('登录', [
  { label: '让商城登录失效', run: (world) => world.users.endSignIns() },
  { label: '让直播账号失效', run: (world) => world.liveSignIns.endAll() },
  { label: '让推广市场登录失效', run: (world) => world.promotionSignIns.endAll() },
  { label: '让餐券登录失效', run: (world) => world.mealSignIns.endAll() },
  { label: '暂停推广市场账号', run: (world) => void (world.conditions.promotionSuspended = true) },
  { label: '恢复推广市场账号', run: (world) => void (world.conditions.promotionSuspended = false) },
])
