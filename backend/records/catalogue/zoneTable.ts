/** Goods that makers sell directly in the mall's zone, by shop, in the format of `goodsTable`. */
export const zoneTable: Record<string, string> = {
  505: `
# 直供好物
🫒 陇南初榨橄榄油 | 果园到油坊两小时 | 500毫升 118.00, 500毫升×2 216.00 | direct earn12 video
🍊 沃柑原汁 一瓶六个果 | 不加水不加糖 | 300毫升×6 59.90 | direct min2 earn8
🌶️ 贵州手工油辣椒 | 阿婆的配方，铁锅慢炒 | 210克×2 36.80 | direct min2
🧂 自贡井盐 古法熬制 | 千年盐井，颗颗雪白 | 400克×3 29.90 | direct mall min2
`,
  507: `
# 直供好物
🥩 呼伦贝尔羔羊腿 | 草原散养，顺丰冷链 | 4斤 198.00, 6斤 288.00 | direct earn12
🦀 舟山梭子蟹 | 开船就冻，肉甜膏满 | 5斤 168.00 | direct min2 earn8
🐟 千岛湖胖头鱼 活鱼现杀 | 现杀现发，附炖汤料 | 3斤 89.00 | direct
`,
  516: `
# 直供好物
🍚 五常稻花香 当季新米 | 自家二十亩，碾米当天发货 | 10斤 69.90, 20斤 128.00 | direct earn8 video
🍄 黄山野生香菇 | 厚实有花纹，泡发满屋香 | 250克 58.00 | direct min2
🫖 景德镇手绘盖碗 | 老师傅一笔一笔画 | 兰草 268.00, 鱼藻 298.00 | direct mall min2 earn12
🧣 鄂尔多斯羊绒围巾 | 一条围巾，六只山羊 | 驼色/雾灰/酒红 239.00 | direct min2 earn12
🍵 滇红古树茶 | 三百年老树，一芽二叶 | 150克 158.00 | direct earn8
`,
}
