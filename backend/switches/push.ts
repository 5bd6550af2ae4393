import type { PushMessage } from '../../src/kit/phone/simulated/banner'
import type { World } from '../records/world'
import { addScript, addSwitches } from './page'

/** Messages waiting for the page of switches, which passes them to the app's windows in the same browser. */
const waiting = new WeakMap<World, PushMessage[]>()

/** Sends a push message to the phone. */
export const pushMessage = (world: World, message: PushMessage) =>
  void waiting.set(world, [...(waiting.get(world) ?? []), message])

addSwitches('手机', [
  {
    label: '发送一条推送通知',
    ask: '通知内容',
    run: (world, text) =>
      pushMessage(world, { title: '订单通知', text: text || '您的订单有新的进展，点击查看' }),
  },
])

addScript((world) => {
  const messages = waiting.get(world) ?? []
  waiting.delete(world)
  return messages
    .map((message) => JSON.stringify(message).replaceAll('<', '\\u003c'))
    .map((message) => `new BroadcastChannel('push').postMessage(${message})`)
    .join(';')
})
