import { day } from '../../dates'
import { picture } from '../../pictures'
import { video, type Film } from '../../videos'
import { numbersFrom } from './chance'
import { codePoints } from './emoji'

export interface FeedVideo {
  id: string
  title: string
  cover: string
  url: string
  author: string
  avatar: string
  likes: number
  shares: number
}

export interface Article {
  id: string
  zoneId: string
  title: string
  image: string
  /** HTML. */
  text: string
  author: string
  avatar: string
  at: number
}

const videoRows = `
🍎 苹果树下的一天，跟着果农去摘果 | 大山果园
🍵 清明前的龙井，一口锅炒了四个小时 | 云上茶事
🌾 五常稻田的秋天，风吹过来是香的 | 青禾粮油
🦐 凌晨三点的渔港，看看你的虾从哪里来 | 山海鲜生
🐑 草原上的牧羊人和他的二百只羊 | 北方牧场
🍯 采蜜人追着花期走了三千公里 | 秦岭蜂农
🥔 定西的土豆会说话？切开听听 | 黄土地
🌶️ 一颗辣椒要晒多少天才够味 | 湘味阿姐
🍚 老灶台的柴火饭，锅巴才是主角 | 小满的厨房
🧶 奶奶织的毯子，上了时装周 | 木屿生活
🥭 在海南，芒果是用来当水喝的 | 热带果农
🍇 葡萄架下睡午觉是什么体验 | 丰收一家人
🐄 今天的牛奶，是昨天的草 | 呼伦贝尔
🍞 面包店凌晨四点就亮灯了 | 麦田里
🎋 竹林里挖笋，一锄头下去就知道 | 山里人家
🥜 古法榨油，油坊里的号子声 | 榨油老陈
🦀 大闸蟹绑绳子比赛，最快八秒一只 | 湖上人家
🌻 给妈妈种了一亩向日葵 | 花农小夏
🌲 雨后进山，跟着爷爷认蘑菇 | 林间小屋
🫖 一把紫砂壶的二十四小时 | 陶艺阿文
🍠 沙地里的蜜薯，烤出来会流糖 | 沙地蜜薯
🐟 千岛湖拉网，一网两万斤 | 湖上人家
🧊 东北的冬天，冰箱是多余的 | 雪乡阿力
`
/** In the order of the rows, over and over. */
const films: Film[] = ['orchard', 'tea', 'field', 'harbour', 'play', 'home']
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

const lines = (text: string) => text.trim().split('\n')

/** The discovery feed: videos and news, the latest first. */
export function createFeed(now: number) {
  const videos = lines(videoRows).map((line, index): FeedVideo => {
    const [title = '', author = ''] = line.split(' | ')
    const sign = codePoints(title.slice(0, title.indexOf(' ')))
    const random = numbersFrom(index + 1)
    return {
      id: String(801 + index),
      title: title.slice(title.indexOf(' ') + 1),
      cover: picture.banner('', '', sign, index, 540, [720, 660, 780][index % 3]),
      url: video(films[index % films.length] ?? 'field'),
      author,
      avatar: picture.avatar(sign, index + 2),
      likes: random(60, index % 4 ? 9800 : 86_000),
      shares: random(5, 1200),
    }
  })

  const zones: { id: string; name: string }[] = []
  const articles = lines(articleRows).map((line, index): Article => {
    const [zoneName = '', sign = '', title = ''] = line.split(' ')
    const zone = zones.find(({ name }) => name === zoneName) ?? {
      id: String(61 + zones.length),
      name: zoneName,
    }
    if (!zones.includes(zone)) zones.push(zone)
    const emoji = codePoints(sign)
    return {
      id: String(701 + index),
      zoneId: zone.id,
      title,
      image: picture.goods(emoji, index),
      text: article(title, emoji, index),
      author: 'Tavix编辑部',
      avatar: picture.avatar('1f4f0'),
      at: now - index * day * 0.7,
    }
  })

  /** Who likes which video: "1001 801". */
  const likes = new Set(['1001 801', '1001 804'])
  return {
    videos,
    zones,
    articles,
    likes: (userId: string | undefined, { id }: FeedVideo) => likes.has(`${userId} ${id}`),
    like(userId: string, video: FeedVideo) {
      if (!likes.has(`${userId} ${video.id}`)) video.likes++
      likes.add(`${userId} ${video.id}`)
    },
    unlike(userId: string, video: FeedVideo) {
      if (likes.delete(`${userId} ${video.id}`)) video.likes--
    },
  }
}

const article = (title: string, emoji: string, tone: number) =>
  `<p>${title}。这件事，我们想从头说起。</p>` +
  `<p><img src="${picture.banner('在现场', '编辑部实拍', emoji, tone)}" alt=""></p>` +
  '<p>清晨五点，天还没有全亮，第一批人已经在路上。他们带着热水壶和一袋馒头，说这样中午就不用回来。</p>' +
  '<h3>慢一点，才有好味道</h3><p>做了三十年的老师傅说，快的办法谁都知道，只是快了就不是那个味道。</p>' +
  '<p>如果你也喜欢这样的故事，欢迎在评论里告诉我们，下一站该去哪里。</p>'
