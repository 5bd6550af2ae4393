/*
 * Adds switches that set the simulated network conditions, end sign-ins of the separate services
 * and suspend the promotion account. They just change the world's state, which other code has to
 * read.
 */
import type { NetworkState, World } from '../records/world'
import { addSwitches } from './page'

/**
 * `void` drops the assigned value, so the page shows its general message instead of the state's
 * name.
 */
const become = (network: NetworkState) => (world: World) => void (world.conditions.network = network)

addSwitches('网络', [
  {
    label: '网络恢复正常',
    // Clears both the delay and the fault. The other switches set one of the two, so a slow answer
    // can be combined with a fault until this resets them.
    run: (world) => void Object.assign(world.conditions, { delay: 0, network: 'fine' }),
  },
  { label: '每次回答慢 2 秒', run: (world) => void (world.conditions.delay = 2000) },
  { label: '每次回答慢 20 秒', run: (world) => void (world.conditions.delay = 20_000) },
  { label: '断开网络', run: become('gone') },
  { label: '酒店网络，尚未登录', run: become('hotel') },
  { label: '请求能到，回答丢失', run: become('losesAnswers') },
  { label: '请求能到，回答变成 500', run: become('breaks') },
  { label: '请求能到，回答是空的', run: become('empty') },
])

addSwitches('登录', [
  { label: '让商城登录失效', run: (world) => world.users.endSignIns() },
  { label: '让直播账号失效', run: (world) => world.liveSignIns.endAll() },
  { label: '让推广市场登录失效', run: (world) => world.promotionSignIns.endAll() },
  { label: '让餐券登录失效', run: (world) => world.mealSignIns.endAll() },
  { label: '暂停推广市场账号', run: (world) => void (world.conditions.promotionSuspended = true) },
  { label: '恢复推广市场账号', run: (world) => void (world.conditions.promotionSuspended = false) },
])
