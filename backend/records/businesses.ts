/** Business categories of shops: a group and its members, each with its id. */
const table = `
1 食品酒水 | 2 食品生鲜, 3 粮油调味, 5 休闲零食, 6 茶酒饮料, 7 滋补保健, 8 乳品烘焙
9 家居百货 | 10 日用百货, 11 家具家纺, 12 厨具餐具, 13 绿植花艺
20 服饰美妆 | 21 服饰鞋包, 22 美妆个护, 23 珠宝配饰
30 数码文娱 | 31 数码家电, 32 玩具文具, 33 运动户外, 34 宠物用品
40 餐饮美食 | 41 快餐简餐, 42 火锅烧烤, 43 饮品甜点, 44 地方小吃
`
/**
 * Splits "10 日用百货" at the space into id and name. Trimming matters because members after a comma
 * begin with a space.
 */
const read = (text: string) => {
  const [id = '', name = ''] = text.trim().split(' ')
  return { id, name }
}

/**
 * Parses the table line by line. The group that serves meals is recognised by its exact name, so
 * renaming it in the table would clear servesMeals.
 */
export const businessGroups = table
  .trim()
  .split('\n')
  .map((line) => {
    const [group = '', businesses = ''] = line.split(' | ')
    const { id, name } = read(group)
    return {
      id,
      name,
      servesMeals: name === '餐饮美食',
      businesses: businesses.split(',').map((each) => ({ ...read(each), groupId: id })),
    }
  })

export type Business = (typeof businessGroups)[number]['businesses'][number]
export const businesses = businessGroups.flatMap((group) => group.businesses)
