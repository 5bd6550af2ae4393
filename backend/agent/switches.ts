/*
 * Adds a switch that promotes a member by one level without checking spending or helpers.
 */
import { addSwitches } from '../switches/page'
import { membersOf } from './records'

addSwitches('邀请与粉丝', [
  {
    label: '推广等级升一级',
    ask: '手机号，不填为陈启明',
    run(world, phone) {
      const user = world.users.byPhone(phone || '13800000004')
      if (!user) return '没有这个用户'
      membersOf(world).promote(user)
    },
  },
])
