/*
 * Builds the discovery feed once from two tables of text rows, then keeps the users' likes in
 * memory. A row's position gives the entry its id and varies its pictures, so inserting a row
 * renumbers those below it. Articles collect their zones on the way and take their body from a
 * story shared by all articles of the zone. The returned videos are live objects: liking and
 * unliking change their counts in place, together with the set of pairs that tells who liked what.
 */
import { day } from '../../dates'
import { picture } from '../../pictures'
import { videoFile, type VideoName } from '../../videos'
import { numbersFrom } from './chance'
import { codePoints } from './emoji'

export interface FeedVideo {
  id: string
  title: string
  cover: string
  url: string
  author: string
  avatar: string
  /**
   * Starts from a generated number, not from the pairs in the set of likes; after that, `like` and
   * `unlike` move it by one.
   */
  likes: number
  shares: number
}

export interface Article {
  id: string
  /**
   * Refers to an entry of `zones`, found or created by the name in the article's row.
   */
  zoneId: string
  title: string
  image: string
  /** HTML. */
  text: string
  author: string
  avatar: string
  at: number
}

/** Emoji and title | author | video */
const videoRows = `
🍎 苹果树下的一天，跟着果农去摘果 | 大山果园 | orchard
🍵 清明前的龙井，一口锅炒了四个小时 | 云上茶事 | tea
🌾 五常稻田的秋天，风吹过来是香的 | 青禾粮油 | field
🦐 凌晨三点的渔港，看看你的虾从哪里来 | 山海鲜生 | harbour
🐑 草原上的牧羊人和他的二百只羊 | 北方牧场 | pasture
🍯 采蜜人追着花期走了三千公里 | 秦岭蜂农 | garden
🥔 定西的土豆会说话？切开听听 | 黄土地 | kitchen
🌶️ 一颗辣椒要晒多少天才够味 | 湘味阿姐 | kitchen
🍚 老灶台的柴火饭，锅巴才是主角 | 小满的厨房 | kitchen
🧶 奶奶织的毯子，上了时装周 | 木屿生活 | craft
🥭 在海南，芒果是用来当水喝的 | 热带果农 | orchard
🍇 葡萄架下睡午觉是什么体验 | 丰收一家人 | orchard
🐄 今天的牛奶，是昨天的草 | 呼伦贝尔 | pasture
🍞 面包店凌晨四点就亮灯了 | 麦田里 | kitchen
🎋 竹林里挖笋，一锄头下去就知道 | 山里人家 | forest
🥜 古法榨油，油坊里的号子声 | 榨油老陈 | field
🦀 大闸蟹绑绳子比赛，最快八秒一只 | 湖上人家 | harbour
🌻 给妈妈种了一亩向日葵 | 花农小夏 | garden
🌲 雨后进山，跟着爷爷认蘑菇 | 林间小屋 | forest
🫖 一把紫砂壶的二十四小时 | 陶艺阿文 | craft
🍠 沙地里的蜜薯，烤出来会流糖 | 沙地蜜薯 | winter
🐟 千岛湖拉网，一网两万斤 | 湖上人家 | harbour
🧊 东北的冬天，冰箱是多余的 | 雪乡阿力 | winter
🍑 桃子成熟那几天，全村都不睡觉 | 桃花坞果园 | orchard
🫘 磨一盘豆腐，要从前一天晚上开始 | 老街豆腐坊 | kitchen
🐝 蜂箱里的一天有多忙 | 秦岭蜂农 | garden
🌊 赶海捡到的螃蟹，比手掌还大 | 渔家小妹 | harbour
🧺 用竹篾编一只菜篮，要一百零八步 | 竹编阿公 | craft
🥬 大棚里的二十四节气 | 寿光菜农老王 | field
🏮 腊月二十三，灶台上的糖瓜 | 小满的厨房 | winter
🍃 凌晨四点的茶山，雾比人起得早 | 武夷茶农 | tea
🦆 稻田里的鸭子，比除草剂还勤快 | 稻香人家 | field
🎏 给孩子做一只会飞的风筝 | 手艺人小林 | play
🍄 下过雨的云南，满山都是惊喜 | 林间小屋 | forest
🛋️ 二十平的小屋，住下了一家三口 | 木屿生活 | home
🌰 板栗要这样炒，壳一捏就开 | 街角炒货 | kitchen
🐴 转场的路上，马背就是家 | 北方牧场 | pasture
🪴 阳台种菜第一年，吃了三十顿 | 花农小夏 | home
🍊 一棵六十年的橙子树 | 橙意满满 | orchard
⛄ 零下三十度，泼水真的会成冰 | 雪乡阿力 | winter
🧵 一针一线，绣出一整个春天 | 苏绣阿姨 | craft
🦞 小龙虾上市，半个镇子都是蒜香 | 湖上人家 | harbour
🐱 果园里的猫，工资是鱼干 | 大山果园 | play
🌷 花田里的露水，要赶在日出前 | 斗南花市 | garden
`
/**
 * Zone, emoji and title, separated by single spaces. A title must not contain a space, because
 * only the first three pieces of a row are read. The zone must be a key of `stories`, or the
 * article has a picture but no words.
 */
const articleRows = `
助农 🌱 一个苹果的旅程：从枝头到你家只要四十八小时
助农 🧑‍🌾 返乡种菜的年轻人，把大棚变成了直播间
助农 🚜 三千亩高标准农田，今年用上了无人机
助农 🍊 脐橙滞销那一周，一万名网友下了单
健康 🥗 冬天吃什么蔬菜最划算？营养师列了十种
健康 🍵 喝茶伤胃吗？先看看你喝的是哪一种
健康 🥛 鲜牛奶和常温奶，差别到底在哪里
健康 🥜 每天一小把坚果，是多大一把
厨房 🍳 不粘锅用久了粘？三个习惯害了它
厨房 🔪 一把好刀怎么养：磨、擦、收
厨房 🍚 煮出好米饭的秘密，水位不是第一位
厨房 🍲 周末炖一锅牛腩，香到邻居来敲门
公告 📢 商城年度好物榜单揭晓，你买过几件
公告 🛡️ 食品安全月：我们抽检了三百二十批次
公告 🏆 平台获评年度助农示范企业
公告 🤝 新一批加盟店开业，湖滨路店欢迎你
助农 🌾 稻田里养螃蟹，一亩地两份收成
健康 🍯 蜂蜜结晶是坏了吗？恰恰相反
厨房 🍞 新手第一次做面包，从这款开始
助农 🐑 合作社的羊有了身份证，扫码看一生
健康 🧘 久坐一天，睡前做这四个动作
厨房 🧄 蒜要什么时候放？老师傅说分三次
`

/**
 * Trimming drops the line breaks next to the backticks. Without it, an empty first row would take
 * the first id and shift all others.
 */
const lines = (text: string) => text.trim().split('\n')

/** Videos and news of the discovery feed, newest first. */
export function createFeed(now: number) {
  const videos = lines(videoRows).map((line, index): FeedVideo => {
    // The third column has to be a `VideoName`; the cast below keeps the compiler from checking
    // it.
    const [title = '', author = '', video] = line.split(' | ')
    // The emoji ends at the first space, so later spaces stay in the title. "🍎" gives "1f34e",
    // used for both cover and avatar.
    const sign = codePoints(title.slice(0, title.indexOf(' ')))
    const random = numbersFrom(index + 1)
    // Cover heights repeat after three videos: 720, 660, 780, then 720 again. Every fourth video
    // from the first on (801, 805, 809) passes 86,000 instead of 9,800 for its likes.
    return {
      id: String(801 + index),
      title: title.slice(title.indexOf(' ') + 1),
      cover: picture.banner('', '', sign, index, 540, [720, 660, 780][index % 3]),
      url: videoFile(video as VideoName),
      author,
      avatar: picture.avatar(sign, index + 2),
      likes: random(60, index % 4 ? 9800 : 86_000),
      shares: random(5, 1200),
    }
  })

  const zones: { id: string; name: string }[] = []
  const articles = lines(articleRows).map((line, index): Article => {
    const [zoneName = '', sign = '', title = ''] = line.split(' ')
    // Zones are numbered in order of first appearance: 助农 becomes 61, 健康 62, 厨房 63 and 公告 64.
    const zone = zones.find(({ name }) => name === zoneName) ?? {
      id: String(61 + zones.length),
      name: zoneName,
    }
    // A zone that was found is the same object as in the list, and pushing it again would list it
    // twice.
    if (!zones.includes(zone)) zones.push(zone)
    const emoji = codePoints(sign)
    // Articles are 0.7 days apart: the first is dated `now`, the second 16.8 hours earlier. `now`
    // is fixed when the feed is created, so the dates do not move on.
    return {
      id: String(701 + index),
      zoneId: zone.id,
      title,
      image: picture.goods(emoji, index),
      text: article(zoneName, emoji, index),
      author: 'Tavix编辑部',
      avatar: picture.avatar('1f4f0'),
      at: now - index * day * 0.7,
    }
  })

  /** Likes as pairs of user id and video id: "1001 801". */
  const likes = new Set(['1001 801', '1001 804'])
  return {
    videos,
    zones,
    articles,
    // Without a user id the key becomes "undefined 801", which matches no stored pair.
    likes: (userId: string | undefined, { id }: FeedVideo) => likes.has(`${userId} ${id}`),
    like(userId: string, video: FeedVideo) {
      // Checked before the pair is added, or a first like would not count. A repeated like changes
      // nothing.
      if (!likes.has(`${userId} ${video.id}`)) video.likes++
      likes.add(`${userId} ${video.id}`)
    },
    unlike(userId: string, video: FeedVideo) {
      // `delete` returns true only if the pair was there, so unliking twice takes off one like at
      // most.
      if (likes.delete(`${userId} ${video.id}`)) video.likes--
    },
  }
}

/** By zone: texts on its pictures, then paragraphs. "#" starts a heading. */
const stories: Record<string, string[]> = {
  助农: [
    '在田间 编辑部实拍',
    '清晨五点，天还没有全亮，第一批人已经在路上。他们带着热水壶和一袋馒头，说这样中午就不用回来。',
    '# 从前卖不出去',
    '三年前，这里的收成要等贩子上门。价格他们说了算，等不来人的时候，好东西只能烂在地里。合作社的账本上，那一年写着一个红色的数字。',
    '# 现在当天发走',
    '如今上午采下来的，下午进冷库，晚上就上了车。分拣线旁边的屏幕上，订单从四面八方跳出来：杭州、成都、哈尔滨。',
    '“以前觉得种地没出息，”负责打包的姑娘笑着说，“现在我弟弟也想回来。”',
  ],
  健康: [
    '营养师说 一起聊聊',
    '这个问题，我们的后台每周都会收到几十遍。这一次，我们请来了注册营养师，把它一次说清楚。',
    '# 先说结论',
    '没有哪一种食物能包治百病，也没有哪一种必须完全戒掉。吃得杂一点、淡一点、规律一点，就已经超过了大多数人。',
    '# 三个容易做到的习惯',
    '一，每天的蔬菜装满两只手捧起来的量；二，口渴之前就喝水；三，晚饭后走上二十分钟，比周末突击运动更有用。',
    '如果你有慢性病或者正在服药，请以医生的意见为准。',
  ],
  厨房: [
    '厨房里 跟着做',
    '很多人觉得做饭难，其实难的是没有人告诉你那一两个关键的地方。今天我们就只讲关键。',
    '# 准备',
    '食材提前半小时从冰箱里拿出来，擦干表面的水。锅要先热，再放油，手掌放在上方能感到热气就可以了。',
    '# 开始',
    '下锅以后别急着翻。等边缘自己松开，再轻轻推动。调料分两次放，最后一次在关火以后，香气会留在菜里，而不是跑到邻居家。',
    '做好了记得拍照，下周我们会选出十位读者，送出一口铸铁锅。',
  ],
  公告: [
    '商城公告 说到做到',
    '感谢每一位用户和商家一年来的信任。现将有关情况向大家说明如下。',
    '# 我们做了什么',
    '平台联合第三方检测机构，对在售商品进行了多轮抽检，不合格的商品已全部下架，相关店铺完成了整改，已购买的用户均已收到退款。',
    '# 接下来',
    '检测报告可以在店铺的“资质”页面查看。如果您对商品有任何疑问，请通过“我的客服”联系我们，工作人员会在一个工作日内回复。',
  ],
}

function article(zone: string, emoji: string, tone: number) {
  // The first entry holds the two texts of the picture, the second goes above the picture and the
  // rest below it.
  const [words = '', opening = '', ...paragraphs] = stories[zone] ?? []
  const [title = '', line = ''] = words.split(' ')
  // The mark is "#" with a space: "# 准备" becomes a heading "准备", while "#准备" would stay a
  // paragraph.
  const written = paragraphs.map((text) =>
    text.startsWith('# ') ? `<h3>${text.slice(2)}</h3>` : `<p>${text}</p>`,
  )
  return `<p>${opening}</p><p><img src="${picture.banner(title, line, emoji, tone)}" alt=""></p>${written.join('')}`
}
