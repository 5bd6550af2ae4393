/** Groups of product types, each with its emoji. */
const tree: [group: string, emoji: string, ...types: string[]][] = [
  ['生鲜果蔬', '1f353', '时令水果', '新鲜蔬菜', '肉禽蛋奶', '海鲜水产'],
  ['粮油速食', '1f35a', '米面杂粮', '调味油酱', '方便速食'],
  ['零食茶酒', '1f36a', '休闲零食', '糕点烘焙', '茗茶', '酒水饮料'],
  ['居家生活', '1f6cb-fe0f', '家具家纺', '收纳清洁', '绿植花艺', '锅具餐具'],
  ['服饰鞋包', '1f457', '女装', '男装', '鞋靴箱包'],
  ['美妆个护', '1f484', '护肤美妆', '个人洗护'],
  ['数码家电', '1f3a7', '手机电脑', '影音娱乐', '家用电器'],
  ['母婴童趣', '1f9f8', '玩具乐器', '母婴用品', '图书文具'],
  ['运动宠物', '1f3c0', '运动健身', '露营骑行', '宠物生活'],
  ['特色专区', '1f381', '提货券商品', '绿销商品', '直供好物', '加盟专供'],
]

export interface ProductType {
  id: string
  name: string
  groupId: string
}

/**
 * Ids come from the position, so moving a row or a type changes them: the second type of group 10
 * is "1002". The last two characters are the type's place, which allows nine types: a tenth in
 * group 1 would get "1010" and look like group 10.
 */
export const productGroups = tree.map(([name, emoji, ...types], index) => {
  const id = String(index + 1)
  return {
    id,
    name,
    emoji,
    types: types.map((type, place): ProductType => ({ id: `${id}0${place + 1}`, name: type, groupId: id })),
  }
})

export const productTypes = productGroups.flatMap((group) => group.types)
