import { picture } from '../../pictures'
import { video, type Film } from '../../videos'
import { codePoints } from './emoji'

/** A shop as shoppers see it. */
export interface Shop {
  id: string
  name: string
  logo: string
  address: string
  phone: string
  companyName: string
  /** The legal representative. */
  realName: string
  /** Stars from 1 to 5, with one decimal. */
  rating: string
  hours: string
  /** How its goods reach the buyer, unless the goods say otherwise: 1 pick-up, 2 parcel, 3 courier in the city. */
  delivery: string
  longitude: string
  latitude: string
  /** The user who runs it. */
  ownerId?: string
  video?: string
}

/** Id, sign and name | company | legal representative | address | place on the map | delivery */
const table = `
501 🍎 大山鲜果行 | 烟台大山鲜果有限公司 | 周大山 | 山东省烟台市栖霞市果都路18号 | 120.83,37.33 | 1,2
502 🏪 Tavix加盟店（湖滨路） | 杭州晚晴商贸有限公司 | 苏晚晴 | 浙江省杭州市上城区湖滨路66号 | 120.16,30.25 | 1,2
503 🥬 乡野菜篮子 | 寿光乡野农业合作社 | 王守田 | 山东省潍坊市寿光市圣城街208号 | 118.79,36.86 | 2
504 🦐 山海鲜生 | 舟山山海水产有限公司 | 林海生 | 浙江省舟山市普陀区渔港路9号 | 122.30,29.94 | 2
505 🌾 青禾粮油 | 五常青禾米业有限公司 | 赵青禾 | 黑龙江省哈尔滨市五常市稻香大道1号 | 127.16,44.93 | 1,2
506 🍪 小馋猫零食铺 | 上海小馋猫食品有限公司 | 陈朵朵 | 上海市徐汇区安福路201号 | 121.44,31.21 | 2
507 🍵 云上茶事 | 杭州云上茶业有限公司 | 沈知秋 | 浙江省杭州市西湖区龙井路88号 | 120.11,30.23 | 1,2
508 🛋️ 木屿生活馆 | 佛山木屿家居有限公司 | 梁木清 | 广东省佛山市顺德区乐从大道168号 | 113.09,22.95 | 2
509 🍳 灶边厨房 | 永康灶边炊具有限公司 | 胡小灶 | 浙江省金华市永康市五金大道56号 | 120.05,28.89 | 2
510 👗 素棉日记 | 广州素棉服饰有限公司 | 许念棉 | 广东省广州市海珠区中大布匹街12号 | 113.30,23.09 | 2
511 🌸 花间个护 | 广州花间日化有限公司 | 白芷 | 广东省广州市白云区美业路33号 | 113.27,23.17 | 2
512 🎧 光年数码 | 深圳光年科技有限公司 | 程一航 | 广东省深圳市南山区科技园路10号 | 113.95,22.54 | 1,2
513 🧸 小鹿童趣 | 汕头小鹿玩具有限公司 | 陆晓晓 | 广东省汕头市澄海区玩具大道77号 | 116.76,23.47 | 2
514 ⛺ 山野行户外 | 成都山野行体育用品有限公司 | 罗野 | 四川省成都市武侯区骑行路5号 | 104.04,30.64 | 1,2
515 🐱 毛球星球 | 苏州毛球宠物用品有限公司 | 苗喵 | 江苏省苏州市姑苏区平江路128号 | 120.63,31.31 | 2
516 🏭 产地直供馆 | 银川产地直供供应链有限公司 | 马立新 | 宁夏回族自治区银川市金凤区丰盈路2号 | 106.23,38.49 | 2
`
const owners: Record<string, string> = { 501: '1002', 502: '1003' }
const films: Record<string, Film> = { 501: 'orchard', 504: 'harbour', 508: 'home' }

export const shopSeeds = table
  .trim()
  .split('\n')
  .map((line, index): Shop => {
    const [title = '', companyName = '', realName = '', address = '', place = '', delivery = ''] =
      line.split(' | ')
    const [id = '', sign = '', name = ''] = title.split(' ')
    const [longitude = '', latitude = ''] = place.split(',')
    const film = films[id]
    return {
      id,
      name,
      logo: picture.avatar(codePoints(sign), index),
      address,
      phone: `400-000-1${id}`,
      companyName,
      realName,
      rating: (4.5 + (index % 5) / 10).toFixed(1),
      hours: '09:00-21:00',
      delivery,
      longitude,
      latitude,
      ownerId: owners[id],
      video: film && video(film),
    }
  })

export function createShops() {
  const all = shopSeeds.map((shop) => ({ ...shop }))
  return {
    all,
    byId: (id: string | undefined) => all.find((shop) => shop.id === id),
  }
}
