/*
 * Fills a new clip store with sample zones, clips, series, reactions and a watch history. The
 * tables of text are split into rows, and each row passes through `add`, which uses the store's
 * own methods to publish and review the clip, so ids and messages arise as they do for real
 * requests. Zones come first, because clips refer to them. Sorting comes late, since the rows are
 * not added in order of time, while the store promises lists with the newest first.
 */
import { day, hour } from '../dates'
import { dishPhoto } from '../dishes'
import { picture } from '../pictures'
import { numbersFrom } from '../records/catalogue/chance'
import { codePoints } from '../records/catalogue/emoji'
import type { LiveAccount } from '../records/liveAccounts'
import type { World } from '../records/world'
import { coverOf, videoFile, type VideoName } from '../videos'
import type { Clip, Clips, Zone } from './records'

/**
 * The order matters for clips without a given zone: `accept` takes the first zone whose words
 * occur in the title or text, and the first zone of all if none do. 青苹果也有春天 has no word of 美食, but
 * 果 puts it into 田园.
 */
const zones: [name: string, showType: 1 | 2, words: RegExp][] = [
  ['美食', 2, /菜|面|饭|锅|汤|饺|包子|烤|炒|炖|吃|香|味/],
  ['田园', 1, /果|稻|田|花|种|蜂|收/],
  ['山海', 2, /山|海|湖|草原|渔|雪|林/],
  ['手艺人', 2, /手艺|编|织|绣|壶|做一/],
  ['小屋生活', 1, /屋|家|阳台|猫|狗|孩子/],
  ['茶事', 2, /茶/],
]

/** Emoji or dish, title | author | video | zone | text */
const rows = `
🍎 苹果树下的一天 | 大山果园 | orchard | 田园 | 早上六点进园，露水把裤脚都打湿了。这一棵是爷爷种的，今年四十二岁，还是结得最多的那棵。想看哪一棵，留言告诉我，明天去给它拍照。
🍵 一口锅炒了四个小时 | 云上茶事 | tea | 茶事 | 手上的茧就是温度计
🌾 风吹过来是香的 | 青禾粮油 | field | 田园 | 五常的稻子黄了，欢迎来田埂上坐坐
🦐 凌晨三点的渔港 | 山海鲜生 | harbour | 山海 | 你睡觉的时候，你的虾在上岸
🐑 他和他的二百只羊 | 北方牧场 | pasture | 山海 | 每一只都有名字，不信你考他
🍯 追着花期走了三千公里 | 秦岭蜂农 | garden | 田园 | 从云南到青海，油菜花开到哪里，我们的帐篷就扎到哪里
🧶 奶奶织的毯子上了时装周 | 木屿生活 | craft | 手艺人 | 她说：又不是没见过大场面
🍇 葡萄架下睡午觉 | 丰收一家人 | orchard | 田园 | 睡醒一睁眼，伸手就是吃的
🎋 一锄头下去就知道 | 山里人家 | forest | 山海 | 挖笋要看竹子的脸色
🥜 油坊里的号子声 | 榨油老陈 | field | 手艺人 | 古法榨油，三百斤的撞锤，一天要撞两千下。年轻人来学的，最久的待了三天，最短的看了一眼就走了
🦀 最快八秒一只 | 湖上人家 | harbour | 山海 | 大闸蟹绑绳子比赛，冠军是我妈
🌻 给妈妈种了一亩向日葵 | 花农小夏 | garden | 田园 | 她嘴上说浪费地，转头拍了一百张照片
🍄 跟着爷爷认蘑菇 | 林间小屋 | forest | 山海 | 雨后进山，红伞伞白杆杆，爷爷说看看就好
🫖 一把紫砂壶的二十四小时 | 陶艺阿文 | craft | 手艺人 | 拍打三千下，才有一条弧线
🐟 一网两万斤 | 湖上人家 | harbour | 山海 | 千岛湖开渔，全村人都来拉网
🧊 冰箱是多余的 | 雪乡阿力 | winter | 山海 | 东北的冬天，窗台就是冷柜
🍑 全村都不睡觉的那几天 | 桃花坞果园 | orchard | 田园 | 桃子不等人
🐝 蜂箱里的一天有多忙 | 秦岭蜂农 | garden | 田园 | 一勺蜜，是十二只蜜蜂的一辈子
🌊 螃蟹比手掌还大 | 渔家小妹 | harbour | 山海 | 赶海第三年，终于不空手回家了
🧺 一百零八步，编一只菜篮 | 竹编阿公 | craft | 手艺人 | 少一步，它就漏
🥬 大棚里的二十四节气 | 寿光菜农老王 | field | 田园 | 外面下雪，里面立夏
tealeaves 雾比人起得早 | 武夷茶农 | tea | 茶事 | 凌晨四点的茶山
🦆 稻田里的鸭子 | 稻香人家 | field | 田园 | 比除草剂还勤快，就是话多
🎏 会飞的风筝 | 手艺人小林 | play | 手艺人 | 给儿子做的，结果我玩了一下午
🐱 工资是鱼干 | 大山果园 | play | 小屋生活 | 果园里的猫上班实录
🌷 赶在日出前 | 斗南花市 | garden | 田园 | 花田里的露水，城里的早晨
🍊 一棵六十年的橙子树 | 橙意满满 | orchard | 田园 | 它比我爸大两岁
⛄ 泼水真的会成冰 | 雪乡阿力 | winter | 山海 | 零下三十度的浪漫
🧵 绣出一整个春天 | 苏绣阿姨 | craft | 手艺人 | 一根丝线劈成十六份
🪴 阳台种菜第一年 | 花农小夏 | home | 小屋生活 | 吃了三十顿，省了八块钱
☕ 雨天的小屋 | 木屿生活 | home | 小屋生活 | 听一会儿雨，什么都不用说
🧸 孩子们的周末 | 木屿生活 | play | 小屋生活 | 没有手机的两天，他们发明了九种游戏
🍜 凌晨的面馆，坐着下夜班的人 | 湘味阿姐 | noodles | 美食 | 一碗面的热气里，谁都不用说话
🍲 外婆的东坡肉，火候是等出来的 | 小满的厨房 | stew | 美食 | 少放水，多放时间
🥟 虾饺为什么是十二道褶 | 麦田里 | dimsum | 美食 | 少一道师傅不让出笼
🍢 夜市头牌，一晚卖三千串 | 街角炒货 | street | 美食 | 排队的人里有隔壁摊的老板
🦑 船上现煮，不用放盐 | 渔家小妹 | harbour | 美食 | 海水就是最好的调料
🍰 给自己做一个生日蛋糕 | 麦田里 | sweet | 美食 | 三十岁的愿望是：多睡一会儿
🍛 蛋炒饭考倒了三个大厨 | 湘味阿姐 | rice | 美食 | 米饭要隔夜，蛋要两次下锅，锅要不要你命地烫。你家的蛋炒饭放不放酱油？评论区吵起来
🏮 这家小馆，只有六张桌子 | 老街豆腐坊 | places | 美食 | 老板说，多一张就顾不过来了
`

/** Emoji or dish, title | video: the episodes of an author's series. */
const series: [name: string, author: string, episodes: string][] = [
  [
    '一百道家常菜',
    '小满的厨房',
    `kungpao 宫保鸡丁 | rice
mapo 麻婆豆腐 | rice
tomatoeggs 番茄炒蛋 | rice
dongpo 东坡肉 | stew
greens 清炒时蔬 | rice
vinegarfish 西湖醋鱼 | harbour
boiledfish 水煮鱼 | street
friedrice 黄金蛋炒饭 | rice
dumplings 白菜猪肉饺 | dimsum
beefnoodles 红烧牛肉面 | noodles
chilichicken 辣子鸡 | rice
choppedfish 剁椒鱼头 | street
claypot 腊味煲仔饭 | stew
clams 辣炒花甲 | harbour
prawns 白灼大虾 | harbour
ribs 糖醋排骨 | stew
squid 铁板鱿鱼 | harbour
duck 果木烤鸭 | stew
tealeafprawns 龙井虾仁 | harbour
lotusroot 桂花糯米藕 | sweet
wontons 鲜肉小馄饨 | dimsum
soupnoodles 阳春面 | noodles
hotpot 一个人的火锅 | street`,
  ],
  [
    '转场日记',
    '北方牧场',
    `🐴 第一天：出发 | pasture
🌧️ 第二天：下雨了 | pasture
🏕️ 第三天：过河 | pasture
🐕 第四天：狗丢了 | pasture
🌄 第五天：到家 | pasture`,
  ],
]

/** Clips of users who can sign in: age in days, content, and the reason if refused. */
const ownClips: Record<string, [ago: number, row: string, refusal?: string][]> = {
  '1002': [
    [1, 'greenapples 青苹果也有春天 | orchard | 还没红，先来看看它长多大了'],
    [3, 'apples 一筐苹果有多重 | orchard | 猜对的送一筐，包邮'],
    [8, '📦 发货间的深夜 | field | 双十二那一晚，我们发了四千二百单'],
    [15, '🚜 新买的拖拉机 | field | 媳妇说它比我能干'],
    [27, '🌸 苹果花开了 | garden | 一年只有七天'],
    [5, '🍐 梨子大甩卖 | orchard | 加微信拿内部价', '视频介绍中含有联系方式，请修改后重新发布'],
  ],
  '1001': [[12, '🥘 第一次下厨，厨房还在 | kitchen | 跟着小满学的，成品不给看']],
  '1004': [[20, '🎈 陪女儿放风筝 | play | 她跑，我喘']],
}

/**
 * `pick` chooses by position, so adding or moving a line changes which comments the clips get.
 */
const commentTexts = `
太治愈了，看了三遍
这才是生活啊
求链接！哪里可以买到
想起了我外婆家
拍得真好，背景音乐是什么
已经下单了，坐等收货
我家就在隔壁村，说的都是真的
手艺人值得尊敬
每天睡前看一条，比数羊管用
第一次知道是这样做的，长见识了
什么时候开直播？蹲一个
孩子看了也说想去
辛苦了，注意身体
好想辞职去种地
这个季节去还来得及吗
老板实在人，回购第四次了
看饿了，现在是凌晨一点
同款手法，我爷爷也这样
建议拍长一点，没看够
光影好美，用什么拍的
隔着屏幕都闻到了
支持！已经转发给朋友
学会了，明天就试
哈哈哈哈最后那一下
`
const replyTexts = `
谢谢喜欢，常来
周三晚上八点开播，来聊天
在主页橱窗里，记得领券
哈哈被你发现了
我也是这么想的
同问
可以的，欢迎来玩
别急，下一期就讲
`

/**
 * Trimming removes the line breaks next to the backticks, which would otherwise become empty rows.
 */
const lines = (text: string) => text.trim().split('\n')
/**
 * Wraps round at the end of the list: with 24 texts, the number 99 gives the one at index 3. The
 * list must not be empty.
 */
const pick = <Item>(items: Item[], number: number) => items[number % items.length]!

export function seedClips({ liveAccounts, users }: World, clips: Clips) {
  const now = Date.now()
  // Simulated accounts are those without a user. They write the sample likes and comments.
  const crowd = liveAccounts.all.filter(({ user }) => !user)
  // A misspelt author in the tables stops the seeding with an error, instead of leaving a clip
  // without an author.
  const named = (name: string) => {
    const found = crowd.find((account) => account.name === name)
    if (!found) throw new Error(`There is no simulated account called ${name}`)
    return found
  }
  const [texts, answers] = [lines(commentTexts), lines(replyTexts)]

  // Ids follow the order of the table: 美食 is 31, 田园 is 32. Inserting a zone in the middle changes
  // the ids after it.
  for (const [index, [name, showType, words]] of zones.entries())
    clips.zones.push({ id: String(31 + index), name, showType, words })

  interface Seed extends Pick<Clip, 'title' | 'text' | 'cover' | 'at'> {
    author: LiveAccount
    video: VideoName
    /**
     * Without a zone, `accept` chooses one by its words.
     */
    zone?: Zone
  }
  /** Publishes and reviews a clip, and adds likes, comments and views. */
  function add({ author, video, title, zone, ...words }: Seed, refusal?: string) {
    // Read before the clip is published, so the first clip gets 0. The number also goes into the
    // file's address, because `publish` takes an equal address from the same author for a repeated
    // request.
    const index = clips.all.length
    const random = numbersFrom(index + 7)
    const file = { address: videoFile(video, index), seconds: 6, bytes: 140_000 }
    const clip = clips.publish(author, { ...words, ...file }, words.at)
    // `publish` sets an empty title and no zone. Both must be in place before `accept`, which
    // searches the title for words and keeps a zone that is already set.
    Object.assign(clip, { title, zone })
    if (refusal) clips.refuse(clip, refusal, words.at + hour)
    else clips.accept(clip, words.at + hour)
    // Refused clips were never public, so they get no likes, comments or views.
    if (refusal) return clip

    // Clips 0, 5, 10 and so on draw from a much larger range, so that a few are far more popular
    // than the rest.
    clip.earlierLikes = random(20, index % 5 ? 9_800 : 260_000)
    // Derived from the likes, so that a clip doesn't have fewer views than likes.
    clip.watches = clip.earlierLikes * random(4, 12)
    // The shift divides by 16 and rounds down: 9,800 likes give an upper bound of 612 shares.
    clip.shares = random(3, clip.earlierLikes >> 4)
    // Turns a percentage into a time between the approval, at 0, and one hour ago, at 100. For a
    // clip published 9.6 hours ago the span is 7.6 hours, so 50 means 3.8 hours after the
    // approval.
    const since = (part: number) => words.at + hour + ((now - words.at - 2 * hour) * part) / 100
    // Counting down makes the times rise, as `likes` must have the newest last: counts of 3, 2 and
    // 1 give 73, 82 and 91 percent. An account picked twice still likes the clip once.
    for (let count = random(1, 8); count > 0; count--)
      clips.like(clip, pick(crowd, random(0, 60)), since(100 - count * 9))
    // The first clip gets many comments, so that there is a list with several pages to show.
    const comments = index === 0 ? 46 : random(2, 14)
    for (let number = 0; number < comments; number++) {
      // Rises with `number` and stays below 90 percent. The store puts each new comment at the
      // front, so the latest must be added last.
      const at = since((number * 90) / comments)
      const by = pick(crowd, random(0, 60))
      const under = clips.comment({ clip, author: by, text: pick(texts, random(0, 99)) }, author, at)
      // The last comment of the first clip gets a long thread. Elsewhere, draws up to 3 give no
      // replies.
      const replies = index === 0 && number === comments - 1 ? 23 : Math.max(0, random(0, 5) - 3)
      for (let reply = 0; reply < replies; reply++) {
        const text = pick(answers, random(0, 99))
        // The clip's author and the commenter take turns, starting with the author. Their replies
        // are one minute apart.
        const other = reply % 2 ? by : author
        clips.comment({ clip, author: other, text, under }, by, at + (reply + 1) * 60_000)
      }
    }
    return clip
  }

  const zoneNamed = (name: string) => clips.zones.find((zone) => zone.name === name)
  const drawn = (sign: string, tone: number) => picture.banner('', '', codePoints(sign), tone, 540, 720)
  // Names of dishes consist of plain letters, which emoji never match.
  const isDish = (sign: string) => /^\w+$/.test(sign)
  /** Several clips share a video. Only the first uses its cover, so that lists show different pictures. */
  const filmed = new Set<VideoName>()
  function coverFor(sign: string, tone: number, video: VideoName) {
    // Returns before `filmed` is touched, so a dish leaves the video's own cover for a later clip.
    if (isDish(sign)) return dishPhoto(sign)
    const cover = filmed.has(video) ? drawn(sign, tone) : coverOf(video, drawn(sign, tone))
    filmed.add(video)
    return cover
  }
  // Splits at the first space only, so a title may contain more of them. A heading without a space
  // would be cut wrongly, so each row needs a sign and a title.
  const signed = (line: string) =>
    [line.slice(0, line.indexOf(' ')), line.slice(line.indexOf(' ') + 1)] as const

  for (const [index, row] of lines(rows).entries()) {
    const [heading = '', author = '', name, zone = '', text = ''] = row.split(' | ')
    const [sign, title] = signed(heading)
    // The rows go back in time by 0.7 days each: the first is 0.4 days old, the eleventh 7.4.
    const at = now - (index * 0.7 + 0.4) * day
    // The cast means that the compiler doesn't check the names of videos in the table.
    const video = name as VideoName
    const cover = coverFor(sign, index, video)
    add({ author: named(author), video, title, text, cover, at, zone: zoneNamed(zone) })
  }

  for (const [index, [name, author, episodes]] of series.entries()) {
    const made = { id: String(71 + index), name, episodes: [] as Clip[] }
    clips.series.push(made)
    const all = lines(episodes)
    for (const [number, episode] of all.entries()) {
      const [heading = '', video] = episode.split(' | ')
      const [sign, title] = signed(heading)
      // Episodes are 1.3 days apart and the last is the newest. In a series of five, the first is
      // 6.5 days old and the last 1.3.
      const clip = add({
        author: named(author),
        video: video as VideoName,
        title,
        text: isDish(sign)
          ? `${title}，家里的味道第${number + 1}道`
          : '赶着羊群去夏牧场，今年走了一百四十公里',
        cover: coverFor(sign, number, video as VideoName),
        at: now - (all.length - number) * 1.3 * day,
        zone: zoneNamed(isDish(sign) ? '美食' : '山海'),
      })
      // The link goes both ways, because `remove` uses `clip.series` to take a deleted clip out of
      // the episodes.
      clip.series = made
      made.episodes.push(clip)
    }
  }

  for (const [userId, published] of Object.entries(ownClips)) {
    // These ids must belong to existing users, which the exclamation mark only asserts.
    const author = liveAccounts.of(users.byId(userId)!)
    for (const [index, [ago, row, refusal]] of published.entries()) {
      const [heading = '', name, text = ''] = row.split(' | ')
      const [sign, title] = signed(heading)
      const at = now - ago * day - 5 * hour
      const video = name as VideoName
      const cover = coverFor(sign, index + 2, video)
      // No zone is passed, so `accept` finds one by the words. A refusal makes `add` refuse the
      // clip instead.
      add({ author, video, title, text, cover, at }, refusal)
    }
  }
  const merchant = liveAccounts.of(users.byId('1002')!)
  // Bypasses `add`, which would review the clip at once. This one stays waiting.
  const next = clips.publish(
    merchant,
    {
      ...{
        text: '冷库里的苹果睡得正香',
        address: videoFile('winter', clips.all.length),
        cover: drawn('🍎', 6),
      },
      seconds: 6,
      bytes: 140_000,
    },
    now - hour,
  )
  // `publish` set the review to 20 seconds after publication, which is already past, so the next
  // run of `reviewClips` would decide on the clip. The later time keeps it waiting for a day.
  next.reviewedAt = now + day

  // Sorts the store's own array in place. It must happen before `accepted` is called below,
  // because the picks depend on the order.
  clips.all.sort((one, other) => other.at - one.at)
  const shopper = liveAccounts.of(users.byId('1001')!)
  // Leaves out the shopper's own clips, so that the history and likes concern other authors.
  const seen = clips.accepted().filter(({ author }) => author !== shopper)
  for (let number = 0; number < 14; number++) {
    const clip = pick(seen, number * 5)
    // The times run from 5.6 days ago to 0.4, oldest first, because `watch` puts each clip at the
    // front of the history.
    clips.watch(clip, shopper, now - (14 - number) * 0.4 * day)
    if (number % 2) clips.like(clip, shopper, now - number * day)
  }
  // Messages arose clip by clip, not in order of time, and the requests that list them don't sort.
  clips.messages.sort((one, other) => other.at - one.at)
}
