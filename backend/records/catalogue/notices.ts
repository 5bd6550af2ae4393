/*
 * Turns a table of short rows into notices once, and remembers in a set of user and notice ids who
 * has read what. The notices themselves are the same for all users.
 */
import { day } from '../../dates'

export interface MallNotice {
  id: string
  sign: string
  title: string
  summary: string
  /** HTML. */
  text: string
  at: number
}

const rows = [
  ['🎉', '春节不打烊', '除夕到初六照常发货，生鲜冷链配送时间可能延长一天。'],
  ['🚚', '部分地区配送恢复正常', '受大雪影响的哈尔滨、长春线路今日起恢复次日达。'],
  ['🧧', '新人礼包已到账', '三张店铺优惠券放进了你的券包，记得在到期前使用。'],
  ['🍊', '赣南脐橙开园', '第一批脐橙今天上架，前一百单送削皮刀。'],
  ['🛡️', '谨防冒充客服', '官方客服不会索要验证码、密码，也不会让你转账。'],
  ['📦', '绿色包装升级', '纸箱改用可降解填充，拆箱后可以直接回收。'],
  ['⏰', '每日秒杀时段调整', '新增早上八点场，五折好物每天更新。'],
  ['🎧', '数码以旧换新', '旧手机、旧耳机可以抵扣现金，最高抵一千元。'],
  ['🌱', '助农计划第三季', '每卖出一箱，平台向产地合作社捐出一元。'],
  ['📱', '新版本发布', '购物车更快了，视频也更清晰，欢迎更新体验。'],
  ['🏪', '加盟店突破一千家', '感谢每一位邻居，家门口的好店越来越多。'],
  ['🎁', '签到有礼', '连续签到七天，领取一份神秘好礼。'],
] as const

/** The mall's notices, newest first, and which users have read them. */
export function createNotices(now: number) {
  // Ids count down, so the last row is 1 and a row added at the top leaves the existing ids
  // unchanged. The first notice is dated six hours before `now`, and each further one three days
  // earlier.
  const all = rows.map(([sign, title, summary], index): MallNotice => ({
    id: String(rows.length - index),
    sign,
    title,
    summary,
    text: `<p>亲爱的用户：</p><p>${summary}</p><p>感谢你一直以来的支持，祝你购物愉快。</p><p>Tavix智能商城</p>`,
    at: now - index * 3 * day - day / 4,
  }))
  // The newest notice opens automatically on the home tab until the user has read it.
  const read = new Set(['1001', '1002', '1003', '1004'].map((userId) => `${userId} ${rows.length}`))
  return {
    all,
    // The space keeps keys unambiguous: user 1001 with notice 12 gives "1001 12".
    isRead: (userId: string, { id }: MallNotice) => read.has(`${userId} ${id}`),
    read: (userId: string, { id }: MallNotice) => void read.add(`${userId} ${id}`),
  }
}
