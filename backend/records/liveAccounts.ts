import { day } from '../dates'
import { picture } from '../pictures'
import { numbersFrom } from './catalogue/chance'
import { codePoints } from './catalogue/emoji'
import type { createFeed } from './catalogue/feed'
import type { createUsers, User } from './users'

/** An account of live rooms and short videos: a user of the mall, or a seeded user of the portal. */
export interface LiveAccount {
  id: string
  name: string
  avatar: string
  phone: string
  /** 1: an anchor, who can start live rooms. */
  readonly type: 0 | 1
  user?: User
}

/** Portal users who only watch. The authors of the mall's feed are the ones who publish videos. */
const viewers = `
🧑🏻‍🚀 星河漫游
👩🏻‍🎤 晚风有点甜
👨🏻‍🏫 李老师爱喝茶
👵🏻 桂花奶奶
🧔🏻 老船长
👩🏻‍💻 写代码的喵
👨🏻‍🍳 半勺盐
👧🏻 草莓味汽水
👦🏻 不吃香菜
👩🏻‍⚕️ 夜班护士小周
👨🏻‍🚒 橙色头盔
👩🏻‍🌾 田埂上的风
🧑🏻‍🎨 一支旧画笔
👴🏻 钓鱼的老孙
👩🏻‍🚀 月亮邮差
👨🏻‍🎓 论文写完了吗
`

/** Live accounts and who follows whom, shared by rooms, videos and messages. */
export function createLiveAccounts(
  users: ReturnType<typeof createUsers>,
  { videos }: ReturnType<typeof createFeed>,
) {
  const all: LiveAccount[] = []

  /** Returns the user's live account, creating it on first use. */
  function of(user: User) {
    const existing = all.find((account) => account.user === user)
    if (existing) return existing
    const account: LiveAccount = {
      id: `L${user.userId}`,
      name: user.nickname,
      avatar: user.avatar,
      phone: user.phone,
      get type() {
        return user.anchor?.accountType ?? 0
      },
      user,
    }
    all.push(account)
    return account
  }

  /** Newest last. */
  let follows: { who: LiveAccount; whom: LiveAccount; at: number }[] = []
  const isFollowing = (who: LiveAccount, whom: LiveAccount) =>
    follows.some((each) => each.who === who && each.whom === whom)

  const accounts = {
    all,
    of,
    byId: (id: unknown) => all.find((account) => account.id === id),

    isFollowing,
    /** As the portal sends it: 0 following, 1 not following, 2 following each other. */
    followState: (who: LiveAccount, whom: LiveAccount) =>
      !isFollowing(who, whom) ? 1 : isFollowing(whom, who) ? 2 : 0,
    follow(who: LiveAccount, whom: LiveAccount, at = Date.now()) {
      if (who !== whom && !isFollowing(who, whom)) follows.push({ who, whom, at })
    },
    unfollow(who: LiveAccount, whom: LiveAccount) {
      follows = follows.filter((each) => each.who !== who || each.whom !== whom)
    },
    /** Newest first. */
    followedBy: (who: LiveAccount) =>
      follows
        .filter((each) => each.who === who)
        .map(({ whom, at }) => ({ account: whom, at }))
        .reverse(),
    fansOf: (whom: LiveAccount) =>
      follows
        .filter((each) => each.whom === whom)
        .map(({ who, at }) => ({ account: who, at }))
        .reverse(),
  }

  seed()
  return accounts

  function seed() {
    const authors = new Map(videos.map(({ author, avatar }) => [author, avatar]))
    const watching = viewers
      .trim()
      .split('\n')
      .map((line, index): [string, string] => {
        const [emoji = '', name = ''] = line.split(' ')
        return [name, picture.avatar(codePoints(emoji), index)]
      })
    for (const [name, avatar] of [...authors, ...watching]) {
      const number = 5001 + all.length
      all.push({ id: `L${number}`, name, avatar, phone: `1370000${number}`, type: authors.has(name) ? 1 : 0 })
    }
    const portal = [...all]
    const everybody = [...users.all.map(of), ...portal]
    // The supplier is a new anchor with hardly any fans.
    const anchors = everybody.filter(({ type, user }) => type === 1 && user?.name !== 'supplier')
    const newcomer = users.byId('1005')
    const now = Date.now()
    for (const [index, who] of everybody.entries()) {
      if (who.user === newcomer) continue
      // Most accounts follow four to twelve others, mainly anchors. Some follow each other.
      const random = numbersFrom(index + 1)
      for (let count = random(4, 12); count > 0; count--) {
        const among = count % 3 ? anchors : everybody
        const whom = among[random(0, among.length - 1)]!
        if (whom.user !== newcomer) accounts.follow(who, whom, now - random(1, 300) * day)
      }
    }
    follows.sort((one, other) => one.at - other.at)
  }
}
