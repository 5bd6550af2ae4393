/*
 * Builds the mall's shops from a text table and keeps them in a store that can grow. The table is
 * parsed once, when the module loads, into `shopSeeds`, with `newShop` filling in what a row does
 * not say. `createShops` copies these seeds, adds one refused application and offers lookup by id
 * or owner. `isOpen` and `hasOpened` derive from a shop's state what shoppers may do and see.
 */
import type { Region } from '../../../src/common/api/address'
import type { ShopDocuments } from '../../../src/common/api/myShop'
import { regionText } from '../../../src/common/places/regionText'
import { shopStates, type ShopState } from '../../../src/common/reviews'
import { picture } from '../../pictures'
import { videoFile, type VideoName } from '../../videos'
import { businesses, type Business } from '../businesses'
import { codePoints } from './emoji'

/** A shop with its owner's data, its state in the mall, and what shoppers see of it. */
export interface Shop extends Region {
  /**
   * Digits as text: 501 to 540 come from the table, and shops added later count on from 601.
   */
  id: string
  /** The user who runs the shop or has applied for it. */
  ownerId?: string
  /**
   * Separate from `disabled`: a shop that the mall closes temporarily keeps its state, and
   * `isOpen` checks both.
   */
  state: ShopState
  /** Why the mall has refused the application. */
  refusal: string
  /** Temporarily closed by the mall. */
  disabled: boolean
  /** 1 merchant shop, 2 franchise store, 3 factory. */
  storeType: 1 | 2 | 3
  /** Whether the shop is a restaurant. */
  catering: boolean
  businesses: Business[]

  name: string
  logo: string
  phone: string
  /** Street and house number. */
  street: string
  /**
   * Coordinates stay text, as written in the table, and are empty for a new application without
   * data.
   */
  longitude: string
  latitude: string
  hours: string
  companyName: string
  /** The legal representative. */
  realName: string
  idCardNumber: string
  weChat: string
  /**
   * Images of papers. `documentsOf` fills them for seeded shops, while a new application starts
   * with none.
   */
  documents: ShopDocuments

  /** How goods are delivered unless they say otherwise: 1 pick-up, 2 parcel, 3 courier within the city. */
  delivery: string
  /**
   * Missing for shops that `videos` does not list.
   */
  video?: string
}

/**
 * Gives an empty string when there is no shop, so callers can pass the result of a failed lookup
 * directly.
 */
export const shopAddress = (shop: Shop | undefined) => (shop ? regionText(shop) + shop.street : '')

/** Whether shoppers can find the shop and buy there. */
export const isOpen = ({ state, disabled }: Shop) => state === shopStates.open && !disabled
/** Shoppers cannot see shops whose application has not been approved. */
export const hasOpened = ({ state }: Shop) => state !== shopStates.inReview && state !== shopStates.refused

/** Id, emoji and name | company | legal representative | province city county street | coordinates | delivery */
const table = `
501 🍎 大山鲜果行 | 烟台大山鲜果有限公司 | 周大山 | 山东省 烟台市 栖霞市 果都路18号 | 120.83,37.33 | 1,2
502 🏪 Tavix加盟店（湖滨路） | 杭州晚晴商贸有限公司 | 苏晚晴 | 浙江省 杭州市 上城区 湖滨路66号 | 120.16,30.25 | 1,2
503 🥬 乡野菜篮子 | 寿光乡野农业合作社 | 王守田 | 山东省 潍坊市 寿光市 圣城街208号 | 118.79,36.86 | 2
504 🦐 山海鲜生 | 舟山山海水产有限公司 | 林海生 | 浙江省 舟山市 普陀区 渔港路9号 | 122.30,29.94 | 2
505 🌾 青禾粮油 | 五常青禾米业有限公司 | 赵青禾 | 黑龙江省 哈尔滨市 五常市 稻香大道1号 | 127.16,44.93 | 1,2
506 🍪 小馋猫零食铺 | 上海小馋猫食品有限公司 | 陈朵朵 | 上海市 上海市 徐汇区 安福路201号 | 121.44,31.21 | 2
507 🍵 云上茶事 | 杭州云上茶业有限公司 | 沈知秋 | 浙江省 杭州市 西湖区 龙井路88号 | 120.11,30.23 | 1,2
508 🛋️ 木屿生活馆 | 佛山木屿家居有限公司 | 梁木清 | 广东省 佛山市 顺德区 乐从大道168号 | 113.09,22.95 | 2
509 🍳 灶边厨房 | 永康灶边炊具有限公司 | 胡小灶 | 浙江省 金华市 永康市 五金大道56号 | 120.05,28.89 | 2
510 👗 素棉日记 | 广州素棉服饰有限公司 | 许念棉 | 广东省 广州市 海珠区 中大布匹街12号 | 113.30,23.09 | 2
511 🌸 花间个护 | 广州花间日化有限公司 | 白芷 | 广东省 广州市 白云区 美业路33号 | 113.27,23.17 | 2
512 🎧 光年数码 | 深圳光年科技有限公司 | 程一航 | 广东省 深圳市 南山区 科技园路10号 | 113.95,22.54 | 1,2
513 🧸 小鹿童趣 | 汕头小鹿玩具有限公司 | 陆晓晓 | 广东省 汕头市 澄海区 玩具大道77号 | 116.76,23.47 | 2
514 ⛺ 山野行户外 | 成都山野行体育用品有限公司 | 罗野 | 四川省 成都市 武侯区 骑行路5号 | 104.04,30.64 | 1,2
515 🐱 毛球星球 | 苏州毛球宠物用品有限公司 | 苗喵 | 江苏省 苏州市 姑苏区 平江路128号 | 120.63,31.31 | 2
516 🏭 产地直供馆 | 银川产地直供供应链有限公司 | 何丰收 | 宁夏回族自治区 银川市 金凤区 丰盈路2号 | 106.23,38.49 | 2
517 🍇 果然生鲜 | 西安果然农业有限公司 | 田果然 | 陕西省 西安市 雁塔区 丰庆路12号 | 108.93,34.21 | 2
518 🍊 橙意满满 | 赣州橙意果业有限公司 | 谢橙 | 江西省 赣州市 信丰县 脐橙大道6号 | 114.93,25.38 | 2
519 🍑 桃花坞果园 | 无锡桃花坞果品有限公司 | 陶小溪 | 江苏省 无锡市 惠山区 阳山镇桃源路3号 | 120.10,31.58 | 1,2
520 🍉 一口甜水果 | 成都一口甜商贸有限公司 | 唐甜甜 | 四川省 成都市 锦江区 春熙路88号 | 104.08,30.65 | 1,2
521 🥕 早市小菜 | 昆明早市农产品有限公司 | 段晨 | 云南省 昆明市 呈贡区 斗南街45号 | 102.79,24.90 | 2
522 🐄 草原牧歌 | 锡林郭勒牧歌食品有限公司 | 巴特尔 | 内蒙古自治区 锡林郭勒盟 锡林浩特市 牧歌路7号 | 116.09,43.93 | 2
523 🐟 渔家小妹海鲜 | 北海渔家食品有限公司 | 吴小妹 | 广西壮族自治区 北海市 银海区 侨港路21号 | 109.12,21.48 | 2
524 🦀 湖畔蟹庄 | 苏州湖畔水产有限公司 | 沈阿蟹 | 江苏省 苏州市 昆山市 巴城镇湖滨路9号 | 120.88,31.44 | 2
525 🍚 稻香人家 | 盘锦稻香米业有限公司 | 韩稻生 | 辽宁省 盘锦市 大洼区 蟹田路16号 | 122.08,41.00 | 2
526 🫙 外婆的酱缸 | 长沙外婆食品有限公司 | 彭湘莲 | 湖南省 长沙市 岳麓区 潇湘大道301号 | 112.94,28.23 | 2
527 🥜 松鼠的粮仓 | 杭州粮仓食品有限公司 | 宋树 | 浙江省 杭州市 临安区 坚果街58号 | 119.72,30.23 | 2
528 🧁 半糖点心铺 | 南京半糖食品有限公司 | 唐半夏 | 江苏省 南京市 秦淮区 夫子庙东街17号 | 118.79,32.02 | 1,2
529 🌿 武夷茶农合作社 | 武夷山岩骨茶业合作社 | 吴岩 | 福建省 南平市 武夷山市 茶博路30号 | 118.03,27.66 | 2
530 🫖 一盏清欢茶馆 | 福州清欢茶业有限公司 | 林清欢 | 福建省 福州市 鼓楼区 三坊七巷26号 | 119.30,26.08 | 1,2
531 ☕ 慢慢咖啡 | 普洱慢慢咖啡有限公司 | 罗慢 | 云南省 普洱市 思茅区 咖啡大道11号 | 100.97,22.78 | 2
532 🛏️ 好梦家纺 | 南通好梦纺织有限公司 | 孟云 | 江苏省 南通市 通州区 家纺城A区15号 | 121.07,32.06 | 2
533 🧺 归置收纳 | 宁波归置家居有限公司 | 顾置 | 浙江省 宁波市 慈溪市 匠心路77号 | 121.23,30.17 | 2
534 🥘 三餐四季厨具 | 潮州三餐陶瓷有限公司 | 蔡四季 | 广东省 潮州市 潮安区 枫溪镇陶瓷路102号 | 116.61,23.65 | 2
535 🍵 窑边小器 | 景德镇窑边陶瓷有限公司 | 余窑 | 江西省 景德镇市 珠山区 陶溪川8号 | 117.23,29.29 | 2
536 👚 初夏衣橱 | 杭州初夏服饰有限公司 | 夏初 | 浙江省 杭州市 余杭区 乔司街66号 | 120.28,30.35 | 2
537 👔 布衣先生 | 石狮布衣服饰有限公司 | 施布衣 | 福建省 泉州市 石狮市 服装城3号 | 118.65,24.73 | 2
538 🧴 浅浅洗护 | 上海浅浅日化有限公司 | 钱浅 | 上海市 上海市 奉贤区 美谷大道19号 | 121.46,30.92 | 2
539 🔌 极客杂货 | 东莞极客电子有限公司 | 郭极 | 广东省 东莞市 长安镇 电子路25号 | 113.80,22.81 | 2
540 🧩 积木星球 | 深圳星球文创有限公司 | 季木 | 广东省 深圳市 龙华区 文创路13号 | 114.03,22.65 | 1,2
`
/** Owners of the shops, and their service numbers. */
const owners: Record<string, string> = { 501: '1002', 502: '1003', 516: '1006' }
/**
 * Shops not listed here get a number made from their id, ending in 1503 for shop 503.
 */
const phones: Record<string, string> = {
  501: '13800000002',
  502: '13800000003',
  516: '13800000006',
}
/**
 * Only exceptions are listed; other shops in the table are of type 1.
 */
const kinds: Record<string, Shop['storeType']> = { 502: 2, 516: 3, 525: 3 }
const videos: Record<string, VideoName> = { 501: 'orchard', 504: 'harbour', 508: 'home' }

/** A new application without data. */
const newShop: Omit<Shop, 'id'> = {
  state: shopStates.inReview,
  refusal: '',
  disabled: false,
  storeType: 1,
  catering: false,
  businesses: [],
  name: '',
  logo: picture.avatar('1f3ea', 3),
  phone: '',
  province: '',
  city: '',
  county: '',
  street: '',
  longitude: '',
  latitude: '',
  hours: '09:00-21:00',
  companyName: '',
  realName: '',
  idCardNumber: '',
  weChat: '',
  documents: {},
  delivery: '1,2',
}

/**
 * Draws placeholder papers that carry the shop's own company and representative. Without
 * `sellsFood` the spread of `false` adds no keys, so the two food papers are absent rather than
 * empty.
 */
function documentsOf(companyName: string, realName: string, sellsFood: boolean): ShopDocuments {
  const licence = (title: string, emoji: string) => picture.story(title, companyName, emoji, 7)
  const card = (title: string, text: string, emoji: string) => picture.banner(title, text, emoji, 3, 856, 540)
  return {
    businessImageUrl: licence('营业执照', '1f3db-fe0f'),
    idCardFrontImageUrl: card('居民身份证', realName, '1faaa'),
    idCardBackImageUrl: card('国徽面', '居民身份证 长期有效', '1f3db-fe0f'),
    idCardHandImageUrl: card('手持身份证', realName, '1f64b'),
    productReportUrl: licence('产品检验报告', '1f50e'),
    ...(sellsFood && {
      foodBusinessLicenseUrl: licence('食品经营许可证', '1f9fe'),
      otherQualification: licence('绿色食品认证', '1f331'),
    }),
  }
}

/**
 * The position of a row matters besides its id: it selects the logo's variant and one digit of the
 * identity number. A row inserted in the middle therefore changes both for all rows below it, so
 * new rows are best appended.
 */
export const shopSeeds = table
  .trim()
  .split('\n')
  .map((line, index): Shop => {
    const [title = '', companyName = '', realName = '', address = '', place = '', delivery = ''] =
      line.split(' | ')
    // Splits at every space and keeps three parts, so a shop's name must not contain a space or
    // its end is lost.
    const [id = '', sign = '', name = ''] = title.split(' ')
    // Needs exactly four parts. Municipalities therefore repeat their name as province and city,
    // as in "上海市 上海市 徐汇区", and a city without counties puts a town in third place.
    const [province = '', city = '', county = '', street = ''] = address.split(' ')
    const [longitude = '', latitude = ''] = place.split(',')
    const video = videos[id]
    const sellsFood = Number(id) < 508
    // Defaults come first and the row's values replace them. Opening hours, `weChat`, `catering`
    // and `disabled` are not set below, so seeded shops keep those of `newShop`.
    return {
      ...newShop,
      id,
      ownerId: owners[id],
      state: shopStates.open,
      storeType: kinds[id] ?? 1,
      businesses: businesses.filter((each) => each.name === (sellsFood ? '食品生鲜' : '日用百货')),
      name,
      logo: picture.avatar(codePoints(sign), index),
      phone: phones[id] ?? `400-000-1${id}`,
      province,
      city,
      county,
      street,
      longitude,
      latitude,
      companyName,
      realName,
      idCardNumber: `31010419800${(index % 9) + 1}15${id}X`,
      documents: documentsOf(companyName, realName, sellsFood),
      delivery,
      video: video && videoFile(video),
    }
  })

/** An application that the mall has refused. */
const refused: Partial<Shop> = {
  state: shopStates.refused,
  refusal: '营业执照照片模糊，请重新上传',
  name: '江畔花坊',
  phone: '13800000007',
  province: '湖北省',
  city: '武汉市',
  county: '江汉区',
  street: '沿江大道12号',
  longitude: '114.29',
  latitude: '30.58',
  companyName: '武汉江畔花艺有限公司',
  realName: '江小舟',
  idCardNumber: '31010419900915007X',
  businesses: businesses.filter(({ name }) => name === '绿植花艺'),
  documents: documentsOf('武汉江畔花艺有限公司', '江小舟', false),
}

/**
 * Creates an independent list of shops. The copies are shallow: assigning a field of a shop leaves
 * `shopSeeds` alone, but `documents` and `businesses` are still the same objects as in the seeds,
 * so replace them instead of changing them in place.
 */
export function createShops() {
  const all = shopSeeds.map((shop) => ({ ...shop }))
  // Starts above the ids of the table so that added shops cannot collide with them.
  let lastId = 600
  const shops = {
    all,
    // Returns the stored object itself, so changes to it take effect in the store; undefined when
    // no shop has this id.
    byId: (id: string | undefined) => all.find((shop) => shop.id === id),
    /** The user's shop, or their application for one. */
    ofOwner: (userId: string) => all.findLast((shop) => shop.ownerId === userId),
    // Stores a shop in review unless `fields` sets another state. The owner and the id are written
    // last, so `fields` cannot override them. A field passed explicitly as undefined does replace
    // its default.
    add(ownerId: string, fields: Partial<Shop>) {
      const shop: Shop = { ...newShop, ...fields, ownerId, id: String(++lastId) }
      all.push(shop)
      return shop
    },
  }
  // Takes id 601 in every new store, so the next application gets 602.
  shops.add('1007', refused)
  return shops
}
