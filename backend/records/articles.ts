/*
 * Builds the seeded articles about the countryside as config items that share one shape but fill
 * it differently. Each village is an item of its own, with its video and tags packed as JSON into
 * extendField. The regional products are HTML fragments joined into the content of a single item.
 */
import type { ConfigItem } from '../../src/common/api/configItems'
import { picture } from '../pictures'
import { videoFile, type VideoName } from '../videos'

/**
 * The second character of the name supplies the banner's number, so a name needs at least two
 * characters, and renaming a village can change its picture. Tags are one string separated by
 * commas.
 */
const village = (
  name: string,
  video: VideoName,
  emoji: string,
  tag: string,
  content: string,
): ConfigItem => ({
  appCode: 'MOST_BEAUTIFUL_COUNTRY',
  name,
  content,
  resource: picture.banner('', '', emoji, name.charCodeAt(1), 336, 252),
  extendField: JSON.stringify({ video: videoFile(video), tag }),
})

/**
 * Returns a picture and a paragraph as HTML, so the fragments can be joined with + in the order in
 * which they should appear.
 */
const region = (name: string, emoji: string, tone: number, text: string) =>
  `<p><img src="${picture.banner(name, '地理标志产品', emoji, tone)}" alt=""></p><p>${text}</p>`

/** Articles about the countryside. */
export const articles: ConfigItem[] = [
  village(
    '栖霞 · 苹果之乡',
    'orchard',
    '1f34e,1f333',
    '果园,采摘',
    '胶东半岛的丘陵上，一万三千亩苹果园依山而上。九月套袋，十月着色，霜降之后糖心才真正长成。村里的合作社统一分拣、预冷和装箱，从枝头到你家门口只要两天。',
  ),
  village(
    '龙井 · 茶山人家',
    'tea',
    '1f375,26f0-fe0f',
    '茶山,古村,民宿',
    '清明前后，采茶人天不亮就上山，一芽一叶只采半天。炒茶师傅守着铁锅，十种手势做完一锅要四个小时。农闲时，茶农的小院就是民宿，推窗就是整座茶山。',
  ),
  village(
    '东极 · 海上渔村',
    'harbour',
    '1f990,26f5',
    '渔港',
    '舟山最东边的岛上住着三百户渔民。开渔季每天凌晨四点靠港，鲜货在码头上过秤，冷链船当天就能到宁波。',
  ),
  village(
    '五常 · 稻田小镇',
    'field',
    '1f33e,1f35a',
    '稻田,非遗',
    '黑土地一年只种一季稻，一百四十八天慢慢灌浆。秋收后现磨现发，米香里有雪水和阳光的味道。镇上的老磨坊还留着，周末可以带孩子来体验脱壳。',
  ),
  {
    appCode: 'COOL_SUMMER',
    name: '区域农产特色',
    content:
      region(
        '汉源花椒',
        '1f336-fe0f,26f0-fe0f',
        1,
        '“贡椒”长在大渡河谷海拔一千七百米的坡地上，颗粒大、油囊密，一小把就能让整锅菜活起来。',
      ) +
      region(
        '赣南脐橙',
        '1f34a,1f333',
        0,
        '红壤、昼夜温差和三百天的日照，让脐橙的糖酸比刚刚好。十一月开园，最好吃的时间只有六周。',
      ) +
      region(
        '宁夏枸杞',
        '1fad0,1f3dc-fe0f',
        5,
        '黄河水浇灌的头茬果，自然晾晒，不熏硫。泡水、煲汤、直接嚼，都很甜。',
      ) +
      region(
        '洱源梅子',
        '1f351,1f343',
        2,
        '高原上的青梅酸得干净。当地人拿它炖梅子鸡、泡梅子酒，一坛要等上整整一年。',
      ),
    resource: '',
    extendField: null,
  },
]
