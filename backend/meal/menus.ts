/*
 * Turns a text table of cuisines into a map from the cuisine's name to its emoji and dishes, built
 * once when the module loads. Restaurants take their menus from it by cuisine and scale the prices
 * themselves, so the prices here are only a starting point.
 */
import { dishPhoto } from '../dishes'

/** A cuisine with its dishes: average price in fen and photograph. */
interface Kitchen {
  /**
   * The emoji after the cuisine's name; it becomes the logo of the restaurants.
   */
  sign: string
  dishes: Dish[]
}
export interface Dish {
  name: string
  /**
   * In fen, although the table gives yuan.
   */
  price: number
  photo: string
}

/**
 * One cuisine per line: its name and emoji, then dishes as name, yuan and photo key. Columns are
 * parted by ' | ' and fields by a single space, so a name must not contain a space.
 */
const table = `
川菜 🌶️ | 麻婆豆腐 26 mapo | 宫保鸡丁 38 kungpao | 沸腾水煮鱼 78 boiledfish | 重庆辣子鸡 58 chilichicken | 红油担担面 18 dandan | 蒜蓉时蔬 22 greens | 蛋炒饭 16 friedrice | 鲜辣花甲 42 clams
火锅 🍲 | 九宫格牛油锅底 68 hotpot | 毛肚黄喉拼盘 58 squid | 现炸小酥肉 36 chilichicken | 手切鲜牛肉 56 friedbeef | 鲜活基围虾 62 prawns | 嫩豆腐 14 mapo | 时令青菜 16 greens | 冰镇杨枝甘露 19 mangopomelo
湘菜 🌶️ | 剁椒鱼头 88 choppedfish | 小炒黄牛肉 58 friedbeef | 外婆辣子鸡 52 chilichicken | 农家小炒蛋 28 tomatoeggs | 香辣口味虾 96 prawns | 蒜蓉菜心 24 greens | 腊味炒饭 26 friedrice
江浙菜 🐟 | 东坡肉 38 dongpo | 龙井虾仁 98 tealeafprawns | 西湖醋鱼 88 vinegarfish | 糖醋小排 56 ribs | 桂花糯米藕 28 lotusroot | 清炒时蔬 26 greens | 片儿川 22 soupnoodles | 番茄炒蛋 24 tomatoeggs
粤菜 🥟 | 水晶虾饺皇 32 hargow | 蜜汁叉烧 58 charsiu | 腊味煲仔饭 42 claypot | 鲜虾云吞面 32 wontons | 蒜蓉粉丝虾 78 prawns | 奶黄流沙包 22 baozi | 上汤菜心 32 greens | 杨枝甘露 26 mangopomelo
面馆 🍜 | 红烧牛肉面 29 beefnoodles | 红油担担面 18 dandan | 片儿川 22 soupnoodles | 香煎锅贴 16 potstickers | 番茄炒蛋盖饭 22 tomatoeggs | 卤汁小排 26 ribs
饺子点心 🥟 | 鲜肉小笼包 18 baozi | 手工水饺 26 dumplings | 冰花煎饺 22 potstickers | 鲜虾馄饨 24 wontons | 香脆春卷 16 springrolls | 虾饺 28 hargow
烧烤 🍢 | 红柳羊肉串 48 skewers | 秘制烤翅 36 wings | 铁板鱿鱼 42 squid | 蒜蓉烤虾 58 prawns | 辣炒花甲 38 clams | 孜然牛肉 52 friedbeef | 蛋炒饭 18 friedrice
北京菜 🦆 | 果木烤鸭 198 duck | 京酱小排 62 ribs | 三鲜水饺 32 dumplings | 老北京炸酱面 28 dandan | 香脆春卷 26 springrolls | 红柳羊肉串 52 skewers | 清炒时蔬 28 greens
日本料理 🍣 | 三文鱼寿司拼盘 88 sushi | 厚切刺身 128 sashimi | 豚骨拉面 46 ramen | 炸虾天妇罗 52 tempura | 香煎饺子 28 potstickers | 海鲜沙拉 38 salad | 抹茶慕斯 32 cake
西餐 🥩 | 香煎牛排 138 steak | 番茄肉酱意面 58 pasta | 玛格丽特披萨 78 pizza | 经典牛肉汉堡 52 burger | 田园沙拉 38 salad | 草莓奶油蛋糕 36 cake | 拿铁咖啡 28 latte
海鲜 🦐 | 蒜蓉开背虾 98 prawns | 辣炒花蛤 48 clams | 葱油鲜鱿 58 squid | 清蒸海鱼 108 choppedfish | 龙井虾仁 98 tealeafprawns | 海鲜炒饭 38 friedrice | 刺身拼盘 158 sashimi
咖啡甜品 ☕ | 拿铁咖啡 26 latte | 草莓奶油蛋糕 38 cake | 黑糖珍珠奶茶 18 bubbletea | 杨枝甘露 28 mangopomelo | 鲜果酸奶碗 32 fruitbowl | 田园沙拉 36 salad
轻食 🥗 | 田园鸡蛋沙拉 32 salad | 鲜果酸奶碗 28 fruitbowl | 香煎牛排饭 48 steak | 三文鱼波奇饭 46 sashimi | 番茄意面 38 pasta | 拿铁咖啡 22 latte
`
export const kitchens = new Map(
  table
    .trim()
    .split('\n')
    .map((line): [string, Kitchen] => {
      // The first column is the cuisine itself; the others are its dishes.
      const [title = '', ...rows] = line.split(' | ')
      const [name = '', sign = ''] = title.split(' ')
      const dishes = rows.map((row): Dish => {
        const [dish = '', yuan = '', photo = ''] = row.split(' ')
        // 麻婆豆腐 26 mapo becomes a price of 2600 fen. A price that isn't a number would become NaN
        // without an error.
        return { name: dish, price: Number(yuan) * 100, photo: dishPhoto(photo) }
      })
      return [name, { sign, dishes }]
    }),
)
