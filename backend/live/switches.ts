import { isRunning, roomStates } from '../../src/common/roomStates'
import type { World } from '../records/world'
import { addSwitches } from '../switches/page'
import { finish, interrupt } from './changes'
import { timeText, minute } from '../dates'
import { audienceOf } from './audience'
import { sendNews, sendNotice, sendGiftSwitch, sendMute } from './roomChannel'
import type { Room } from './records'
import { roomsOf } from './roomsOf'

/** Switches for actions of the portal's staff in live rooms, and for problems of anchors. */

const roomPrompt = '房间号，不填为最新的直播'

const withRoom = (run: (world: World, room: Room) => string | void) => (world: World, no: string) => {
  const { all, byNo } = roomsOf(world)
  const room = no ? byNo(no) : all.find(({ status }) => isRunning(status))
  return room ? run(world, room) : '没有正在进行的直播'
}

addSwitches('直播间', [
  {
    label: '封禁直播间',
    ask: roomPrompt,
    run: withRoom((world, room) => {
      finish(world, room, roomStates.banned)
      sendNews(world, room, 'forbidStream', null)
    }),
  },
  {
    label: '主播断线',
    ask: roomPrompt,
    run: withRoom((_, room) => void interrupt(room, roomStates.disconnected)),
  },
  {
    label: '开关打赏',
    ask: roomPrompt,
    run: withRoom((world, room) => {
      room.takesGifts = !room.takesGifts
      sendGiftSwitch(world, room)
      return room.takesGifts ? '打赏已开启' : '打赏已关闭'
    }),
  },
  {
    label: '置顶一位观众的留言',
    ask: roomPrompt,
    run: withRoom((world, room) => {
      const [account] = room.viewers.keys()
      if (!account) return '直播间还没有观众'
      room.board = {
        accountAvatar: account.avatar,
        accountName: account.name,
        message: '已经回购三次了，家里老人孩子都爱吃，放心买！',
        endTime: timeText(Date.now() + 10 * minute),
        stickTime: 10,
      }
      return sendNews(world, room, 'livBulletScreenStick', room.board)
    }),
  },
  {
    label: '取消置顶留言',
    ask: roomPrompt,
    run: withRoom((world, room) => {
      room.board = undefined
      sendNews(world, room, 'cancelLivBulletScreenStick', null)
    }),
  },
  {
    label: '直播间系统消息',
    ask: '内容',
    run: (world, message) =>
      withRoom((_, room) => sendNotice(world, room, message || '平台倡导文明互动，理性消费'))(world, ''),
  },
  {
    label: '官方禁言直播间里的买家',
    ask: roomPrompt,
    run: withRoom((world, room) => {
      const account = [...room.viewers.keys()].find(({ user }) => user)
      if (!account) return '直播间里没有买家'
      room.muted.unshift(account)
      sendMute(world, room, account, true)
      return `${account.name}已被禁言`
    }),
  },
  {
    label: '直播间人气高峰（每秒50条评论）',
    run: (world) => {
      const audience = audienceOf(world)
      audience.isRushing = !audience.isRushing
      return audience.isRushing ? '高峰开始' : '高峰结束'
    },
  },
])
