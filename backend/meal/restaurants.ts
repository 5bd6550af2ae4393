/*
 * Builds the fixed list of restaurants when the module loads, from a text table with two lines per
 * city. A row gives name, cuisine, price level and hours; the rest is derived from these, the city
 * and the id: menu, address, position, rating, photos and coupon value. Other modules find a
 * restaurant with restaurantOf and share the same objects, which matters because coupon batches
 * are matched by object identity.
 */
import { codePoints } from '../records/catalogue/emoji'
import { numbersFrom } from '../records/catalogue/chance'
import { dishPhoto } from '../dishes'
import { picture } from '../pictures'
import { kitchens, type Dish } from './menus'

/** Restaurants. The mall lists them; the server of the meal coupons provides the details. */
export interface Restaurant {
  /**
   * Digits as text, such as "7101". Accounts and favourites are keyed by it, so moving rows in the
   * table would attach them to other restaurants.
   */
  id: string
  name: string
  logo: string
  /** The cuisine: "川菜". */
  cuisine: string
  phone: string
  address: string
  /** In the map service's format. */
  longitude: number
  latitude: number
  /**
   * Text such as "10:30". Closing may be past midnight ("02:00") or "24:00", so the two can't
   * simply be compared.
   */
  opens: string
  closes: string
  /** Average rating from 1 to 5. */
  score: number
  /** Average price per person, in fen. */
  perPerson: number
  /**
   * The cuisine's dishes with this restaurant's own order, prices and ids.
   */
  dishes: (Dish & { id: string })[]
  /** Pictures of rooms and tables. */
  photos: string[]
  story: string
  /** Value of one coupon in fen; 0 when the restaurant sells none. */
  couponPrice: number
}

/**
 * A city's centre, its streets, and the restaurants from the centre outwards: name, cuisine, yuan per person, opening
 * hours.
 */
const table = `
杭州市 120.1362,30.2574 西湖区龙井路 西湖区曙光路 上城区湖滨路 上城区河坊街 拱墅区武林路 滨江区江南大道
湖边小馆·杭帮菜 江浙菜 96 10:30-21:30 | 山城老灶火锅 火锅 108 11:00-02:00 | 弄堂里的面 面馆 32 07:00-21:00 | 汐屿日料 日本料理 168 11:30-22:00 | 早安小笼 饺子点心 26 06:00-20:30 | 蜀香楼 川菜 78 10:30-22:00 | 炭火青年烧烤 烧烤 92 17:00-03:00 | 半山咖啡 咖啡甜品 46 08:30-22:30 | 粤点轩 粤菜 118 09:00-21:30 | 知味宴 江浙菜 188 11:00-21:30 | 橡木牛排馆 西餐 208 11:00-22:00 | 湘里人家 湘菜 82 10:30-21:30 | 渔港码头海鲜 海鲜 156 11:00-22:00 | 绿野轻食 轻食 42 09:00-20:30 | 京门烤鸭 北京菜 142 10:30-21:30 | 甜月亮甜品 咖啡甜品 34 10:00-23:00 | 一碗牛肉面 面馆 36 06:30-22:00 | 四季椰子鸡火锅 火锅 126 11:00-22:30 | 玛蒂披萨 西餐 88 10:30-22:00 | 阿婆饺子铺 饺子点心 28 07:30-20:30
成都市 104.0890,30.6420 锦江区春熙路 武侯区科华路 青羊区宽窄巷 高新区天府大道 武侯区玉林路
玉林串串火锅 火锅 86 11:00-02:00 | 陈家麻婆饭店 川菜 62 10:00-21:30 | 巷子口担担面 面馆 22 06:30-20:00 | 锦里辣子鸡 川菜 74 10:30-22:00 | 小竹筒茶点 饺子点心 36 08:00-21:00 | 天府烤肉 烧烤 98 16:30-02:00 | 云间咖啡 咖啡甜品 42 09:00-22:30 | 望江粤厨 粤菜 132 10:30-21:30 | 川渝江湖鱼 川菜 92 10:30-22:30 | 森之寿司 日本料理 146 11:30-21:30 | 青柠轻食 轻食 38 09:30-20:30 | 蜀南海鲜坊 海鲜 148 11:00-22:00 | 红墙牛排 西餐 178 11:00-22:00 | 老成都饺子 饺子点心 24 07:00-20:00
北京市 116.4600,39.9200 朝阳区建国路 东城区簋街 海淀区中关村大街
前门果木烤鸭 北京菜 168 10:30-21:30 | 胡同涮肉 火锅 118 11:00-23:00 | 簋街小龙虾 湘菜 136 11:00-04:00 | 手擀面馆 面馆 34 07:00-21:30 | 鹤屋寿司 日本料理 188 11:30-22:00 | 三里咖啡 咖啡甜品 48 08:00-22:00
深圳市 114.0700,22.6200 福田区深南大道 南山区科技园路 罗湖区东门路
莲香茶楼 粤菜 98 07:30-21:30 | 蛇口海鲜 海鲜 172 11:00-23:00 | 湘水人家 湘菜 76 10:30-22:00 | 一炉烧鹅饭 粤菜 46 10:00-21:30 | 蓝湾西餐 西餐 168 11:00-22:00 | 早安轻食 轻食 44 08:30-20:30
上海市 121.4800,31.2200 黄浦区南京东路 静安区愚园路 徐汇区安福路
沪上本帮菜 江浙菜 128 10:30-21:30 | 城隍小笼 饺子点心 38 07:00-21:00 | 梧桐西餐厅 西餐 198 11:00-22:00 | 弄堂咖啡 咖啡甜品 52 08:00-21:30 | 申江鱼馆 海鲜 162 11:00-22:00 | 鸢屋拉面 日本料理 62 11:00-23:00
广州市 113.2300,23.1600 天河区体育西路 越秀区北京路 海珠区滨江路
西关早茶 粤菜 88 07:00-21:00 | 珠江煲仔饭 粤菜 42 10:00-22:00 | 羊城烧烤 烧烤 86 17:00-03:00 | 榕树糖水 咖啡甜品 26 10:30-23:30 | 川味小厨 川菜 68 10:30-21:30 | 白云轻食 轻食 40 09:00-20:30
南京市 118.7800,32.0400 秦淮区夫子庙 玄武区珠江路 鼓楼区湖南路
秦淮人家 江浙菜 112 10:30-21:30 | 金陵鸭馆 北京菜 86 10:00-21:00 | 老门东面馆 面馆 28 06:30-20:30 | 紫金火锅 火锅 104 11:00-24:00
武汉市 114.3100,30.5200 武昌区户部巷 江汉区江汉路 洪山区光谷街
户部巷早餐 面馆 18 05:30-14:00 | 江城虾庄 湘菜 118 16:00-02:00 | 楚天火锅 火锅 96 11:00-01:00 | 东湖江鲜 海鲜 138 11:00-21:30
`

const rooms = ['lantern', 'garden', 'window', 'bar', 'hall', 'evening']

/**
 * Example: restaurant 7101 at 96 yuan per person. Its cuisine's dishes average 47.5 yuan, so the
 * factor is 96 × 0.62 / 47.5, about 1.25. 7101 % 4 is 1, so the second dish, 龙井虾仁, comes first,
 * and its 98 yuan become 123. Prices are whole yuan, at least 6. An unknown cuisine gives an empty
 * menu.
 */
function menuOf(id: number, cuisine: string, perPerson: number) {
  const { dishes = [] } = kitchens.get(cuisine) ?? {}
  const usual = dishes.reduce((sum, { price }) => sum + price, 0) / dishes.length
  // Scales the price of dishes with the restaurant's price level.
  const dearer = Math.min(1.8, Math.max(0.8, (perPerson * 0.62) / usual))
  // Each restaurant lists its speciality first.
  const first = id % Math.min(4, dishes.length)
  // Ids are numbered after the rotation, so 710101 is the speciality and not the first dish of the
  // cuisine's table.
  return [...dishes.slice(first), ...dishes.slice(0, first)].map((dish, index) => ({
    ...dish,
    id: `${id}${String(index + 1).padStart(2, '0')}`,
    price: Math.max(600, Math.round((dish.price * dearer) / 100) * 100),
  }))
}

function restaurantsOf(city: string, middle: string, roads: string[], rows: string, firstId: number) {
  const [longitude = 0, latitude = 0] = middle.split(',').map(Number)
  return rows.split(' | ').map((row, index): Restaurant => {
    const [name = '', cuisine = '', yuan = '', hours = ''] = row.split(' ')
    const [opens = '', closes = ''] = hours.split('-')
    // Ids follow the row's position: append new restaurants at the end of a city's line to keep
    // the existing ids.
    const id = firstId + index
    // Seeded with the id, so each restaurant draws from its own sequence. Address, rating and
    // photos draw in the order written below; reordering those properties would change their
    // values.
    const chance = numbersFrom(id)
    // In fen. It also decides the coupon's value: none below 20 yuan, 5 yuan below 50, otherwise
    // 10. A place at 18 yuan sells none, one at 32 sells coupons of 5.
    const perPerson = Number(yuan) * 100
    const dishes = menuOf(id, cuisine, perPerson)
    return {
      id: String(id),
      name,
      logo: picture.avatar(codePoints(kitchens.get(cuisine)?.sign ?? '🍽️'), id),
      cuisine,
      phone: `400-820-${id}`,
      address: `${city}${roads[index % roads.length]}${chance(1, 260)}号`,
      // Restaurants are arranged in a spiral around the centre, about 250 m apart.
      longitude: longitude + 0.0026 * (index + 0.6) * Math.cos(index * 2.4),
      latitude: latitude + 0.0022 * (index + 0.6) * Math.sin(index * 2.4),
      opens,
      closes,
      score: chance(42, 49) / 10,
      perPerson,
      dishes,
      photos: [chance(0, 5), chance(6, 11)].map((room) => dishPhoto(rooms[room % 6] ?? '')),
      story: `${name}开在${city.replace('市', '')}，主打${cuisine}。招牌是${dishes[0]?.name}和${dishes[1]?.name}，食材当天采购，现点现做。`,
      couponPrice: perPerson < 2000 ? 0 : perPerson < 5000 ? 500 : 1000,
    }
  })
}

export const restaurants = table
  .trim()
  .split('\n')
  .flatMap((line, index, lines) => {
    const [city = '', middle = '', ...roads] = line.split(' ')
    // Even lines describe a city and the line after each holds its restaurants, so odd lines yield
    // nothing by themselves. The index grows by 2 per city, which starts the cities at 7101, 7201,
    // 7301 and so on; more than 100 restaurants in one city would run into the next one's ids.
    return index % 2 ? [] : restaurantsOf(city, middle, roads, lines[index + 1] ?? '', 7101 + index * 50)
  })

/**
 * Accepts a number or text. A missing id becomes "undefined", matches nothing and gives undefined,
 * which callers must handle.
 */
export const restaurantOf = (id: unknown) => restaurants.find((each) => each.id === String(id))
