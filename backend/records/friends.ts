import { day } from '../dates'
import { picture } from '../pictures'
import type { createAddresses } from './addresses'
import { codePoints } from './catalogue/emoji'
import { password } from './people'
import type { createUsers } from './users'

/**
 * Invited users, one per line: emoji and name | inviter's id or name | days since registration | purchases (goods, days
 * since, number of pieces). The promoter needs one more friend for the next level. Users without an inviter are the
 * merchant's regular customers.
 */
const friends = `
👩🏻‍🎨 许知夏 | 1004 | 150 | 珐琅铸铁炖锅 12, 黄铜钢笔 100
👨🏻‍🚀 方远 | 1004 | 141 | 云感缓震跑鞋 9
👩🏻‍🎓 宋语桐 | 1004 | 120 | 木质轨道火车 50, 氨基酸洗手液 5
👨🏻‍🔬 江牧野 | 1004 | 95 | 三秒速开帐篷 15
👨🏻‍💻 梁小舟 | 1004 | 70 | 机械键盘 6
👩🏻‍🌾 何晚秋 | 1004 | 60 | 手工黄油曲奇 3
👨🏻‍🎤 罗一鸣 | 1004 | 52 | 强光手电筒 11
👩🏻‍🍳 姚清欢 | 1004 | 45 | 郁金香鲜花束 8
👦🏻 邓子墨 | 1004 | 38
👧🏻 曹安然 | 1004 | 30 | 大蒜辣酱 14
🧔🏻 彭亦凡 | 1004 | 26
👵🏻 谢婉清 | 1004 | 21 | 木浆棉洗碗海绵 4
👩🏻‍⚕️ 田雨薇 | 1004 | 16 | 自热煲仔饭 4
👱🏻 顾南星 | 1004 | 11
👨🏻‍🔧 石磊 | 1004 | 8 | 硅胶冰格 5
👩🏻‍🏫 范小鱼 | 1004 | 4
👩🏻‍💼 白露 | 1004 | 1
🧑🏻‍🎨 孟晴 | 1004 | 0
👩🏻 蒋芸 | 许知夏 | 80 | 丝绒雾面口红 7
👨🏻 韩松 | 许知夏 | 44
👩🏻‍🔬 沈意 | 许知夏 | 13
👧🏻 冯琪 | 方远 | 31
👩🏻‍🌾 唐果 | 1003 | 130 | 轻量双肩包 10
👨🏻‍🍳 秦川 | 1003 | 66 | 四季食谱 13
👵🏻 王桂兰 | - | 320 | 赣南脐橙 96 30, 广西小米蕉 62 20, 徐闻香水菠萝 27 10
🧔🏻 高建军 | - | 280 | 智利车厘子 88 24, 云南阳光玫瑰葡萄 54 30, 海南椰青 19 24
👩🏻‍🏫 钱老师 | - | 240 | 丹东99红颜草莓 81 12, 新疆库尔勒香梨 40 16, 安岳黄柠檬 15 9
👨🏻‍🍳 冯师傅 | - | 210 | 陕西翠香猕猴桃 73 40, 宁夏硒砂瓜 58 18, 海南贵妃芒 33 15
`

/** Registers these users and returns their purchases. */
export function registerFriends(
  users: ReturnType<typeof createUsers>,
  addresses: ReturnType<typeof createAddresses>,
) {
  const now = Date.now()
  return friends
    .trim()
    .split('\n')
    .map((line, index) => {
      const [who = '', inviter = '', joined, bought = ''] = line.split(' | ')
      const [emoji = '', nickname = ''] = who.split(' ')
      const phone = `139100000${String(index + 1).padStart(2, '0')}`
      const inviterId = users.all.find((user) => [user.userId, user.nickname].includes(inviter))?.userId
      const user = users.register(phone, password, inviterId, now - Number(joined) * day)
      Object.assign(user, { name: nickname, nickname, avatar: picture.avatar(codePoints(emoji), index) })
      addresses.add(user.userId, homeOf(user))
      return {
        userId: user.userId,
        bought: bought
          .split(', ')
          .filter(Boolean)
          .map((each) => each.split(' '))
          .map(([goods = '', ago, count = 1]) => ({ goods, ago: Number(ago) * day, count: Number(count) })),
      }
    })
}

/** The invented address of a seeded user. */
export const homeOf = ({ nickname, phone }: { nickname: string; phone: string }) => ({
  name: nickname,
  phone,
  province: '广东省',
  city: '深圳市',
  county: '南山区',
  detailed: '粤海街道海德三道199号',
  is_default: true,
})
