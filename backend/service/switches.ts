/*
 * Adds switches that play the agent's side of a chat.
 */
import { addSwitches } from '../switches/page'
import { talksOf } from './talks'

addSwitches('客服', [
  {
    label: '客服对用户说',
    ask: '内容',
    run(world, value) {
      const talk = talksOf(world).latest()
      if (!talk) return '还没有人联系客服'
      talksOf(world).speak(talk, value || '您好，问题已经为您处理好了。')
      return '已发送'
    },
  },
  {
    label: '客服下班',
    run(world) {
      // Must come before `tellOfDuty`, which sends nothing while somebody is on duty.
      talksOf(world).setOnDuty(false)
      talksOf(world).tellOfDuty()
    },
  },
  { label: '客服上班', run: (world) => talksOf(world).setOnDuty(true) },
])
