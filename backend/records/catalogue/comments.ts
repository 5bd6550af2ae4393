/*
 * Invents comments for goods and keeps them together with those that users add. A goods' list is
 * written when it is first asked for, with random numbers seeded by the goods' id, and then stays
 * in memory. New comments go to the front of that same list.
 */
import { day } from '../../dates'
import { picture } from '../../pictures'
import { numbersFrom } from './chance'
import type { Goods } from './goods'

export interface Comment {
  id: string
  goodsId: string
  nickname: string
  avatar: string
  /** 1 to 5. */
  stars: number
  text: string
  pictures: string[]
  at: number
  /** The reviewed order. */
  orderId?: string
}

const buyers = [
  ['小**满', '1f469'],
  ['山**人', '1f468'],
  ['爱**猫', '1f431'],
  ['一**茶', '1f9d3'],
  ['海**风', '1f9d1'],
  ['橙**汁', '1f98a'],
  ['阿**木', '1f43b'],
  ['七**月', '1f430'],
  ['匿**户', '1f47b'],
  ['朵**妈', '1f469-200d-1f9b1'],
  ['老**周', '1f474'],
  ['北**鱼', '1f427'],
] as const

const always = [
  '比想象中好，实物和图片一样，已经推荐给同事了。',
  '物流很快，隔天就到，包装也用心，里外三层。',
  '第三次回购了，品质一直稳定，希望一直保持。',
  '客服耐心，问了好几个问题都认真回答，给个好评。',
]
/** Texts that fit only one group of goods, by group. */
const about: Record<string, string[]> = {
  food: [
    '味道很正，家里老人小孩都爱吃，一箱几天就见底了。',
    '打开箱子就闻到香味，个头均匀，一个坏的都没有。',
    '份量很足，称了一下还多了二两，良心店家。',
    '和小时候吃的一个味道，趁活动又囤了一份。',
    '整体不错，就是有两个压到了一点，客服马上补了差价。',
  ],
  living: [
    '质感比预期好，摆在客厅很提气，朋友来都问链接。',
    '做工细致，边角没有毛刺，用了两周没有异味。',
    '安装简单，一个人二十分钟就弄好了。',
    '颜色很正，和家里的风格很搭，就是发货慢了一天。',
  ],
  wear: [
    '尺码标准，按平时的码买正好，面料摸着很舒服。',
    '上身很显精神，洗了两次没有变形也没有掉色。',
    '颜色高级，实物比照片还好看，准备再入一个色。',
    '版型偏宽松，喜欢合身的可以小一码。',
  ],
  device: [
    '用了一周来评价，反应快，续航也对得起宣传。',
    '手感扎实，包装是原封的，序列号官网能查到。',
    '送给爸爸的，他自己摸索半天就会用了。',
    '性价比很高，同价位里没有对手。',
  ],
  play: [
    '孩子一打开就抱着不撒手，边缘都打磨过，放心。',
    '质量对得起价格，周末带出去玩了一天，全家开心。',
    '毛孩子很喜欢，第一天就用上了，会回购。',
    '说明书清楚，新手也能马上上手。',
  ],
}
/**
 * One subject for each product group, in the order of the groups in categories.ts. A group added
 * or moved there needs the same change here.
 */
const subjects = ['food', 'food', 'food', 'living', 'wear', 'wear', 'device', 'play', 'play', 'food'] as const

/**
 * The time is fixed here, so the dates of invented comments don't depend on when the goods are
 * first opened.
 */
export function createComments(now: number) {
  /** Created on first use, since most goods are never opened. */
  const byGoods = new Map<string, Comment[]>()
  function of(goods: Goods) {
    const list = byGoods.get(goods.id) ?? writeComments(goods, now)
    byGoods.set(goods.id, list)
    return list
  }
  return {
    /** Newest first. */
    of,
    add(goods: Goods, comment: Omit<Comment, 'id' | 'goodsId' | 'at'>) {
      // Going through the function above makes sure that the invented comments exist before the
      // new one is put in front of them.
      const all = of(goods)
      all.unshift({ ...comment, id: `${goods.id}-${all.length + 1}`, goodsId: goods.id, at: Date.now() })
    },
  }
}

function writeComments(goods: Goods, now: number): Comment[] {
  // Goods that are not on sale yet can't have been reviewed.
  if (goods.state === 'coming' || goods.listedAt >= now) return []
  // The numbers are drawn in sequence, so one more or one fewer call below changes everything
  // drawn after it.
  const random = numbersFrom(Number(goods.id))
  // Dropping the last two characters of a type's id leaves its group: "1002" gives group 10, hence
  // the tenth subject.
  const subject = subjects[Number(goods.typeId.slice(0, -2)) - 1] ?? 'food'
  const texts = [...(about[subject] ?? []), ...always]
  // Goods of one subject begin at different texts. The upper limit is one past the last text,
  // which the remainder below turns into the first.
  const first = random(0, texts.length)
  let at = now
  return Array.from({ length: random(0, 26) }, (_, index) => {
    const [nickname, avatar] = buyers[random(0, buyers.length - 1)] ?? buyers[0]
    // Each comment is 2 hours to 5 days older than the one before, which puts the newest first.
    at -= random(1, 60) * (day / 12)
    return {
      id: `${goods.id}-${index + 1}`,
      goodsId: goods.id,
      nickname,
      avatar: picture.avatar(avatar, index),
      stars: [5, 5, 5, 4, 5, 5, 3][random(0, 6)] ?? 5,
      text: texts[(first + index) % texts.length] ?? '',
      pictures: goods.pictures.slice(1, 1 + Math.max(0, random(0, 5) - 2)),
      at,
    }
  })
}
