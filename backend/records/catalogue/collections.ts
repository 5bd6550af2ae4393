/*
 * Keeps what users have collected in one list for all users, newest first, and starts it with some
 * favourites of user 1001. Goods and shops share the list, so an entry is identified by user, type
 * and target together.
 */
import type { createGoods } from './goods'

export interface Collected {
  id: string
  userId: string
  type: 'PRODUCT' | 'SHOP'
  /** Id of the goods or the shop. */
  targetId: string
}

const favourites = ['红颜草莓', '明前龙井', '降噪头戴耳机', '阳山水蜜桃', '抱抱熊公仔', '西州蜜瓜', '琴叶榕']

/** Goods and shops in users' collections, newest first. */
export function createCollections({ named }: ReturnType<typeof createGoods>) {
  let lastId = 0
  const all: Collected[] = []
  // Doesn't look for duplicates; the public method of the same name does that first.
  const add = (userId: string, type: Collected['type'], targetId: string) =>
    void all.unshift({ id: String(++lastId), userId, type, targetId })

  for (const name of favourites) {
    // A favourite whose goods no longer exist is left out.
    const goods = named(name)
    if (goods) add('1001', 'PRODUCT', goods.id)
  }
  for (const shopId of ['507', '501', '506']) add('1001', 'SHOP', shopId)

  // Without a user nothing is found, so visitors who are not logged in simply have no collection.
  const find = (userId: string | undefined, type: Collected['type'], targetId: string) =>
    all.find((each) => each.userId === userId && each.type === type && each.targetId === targetId)

  return {
    of: (userId: string) => all.filter((each) => each.userId === userId),
    has: (userId: string | undefined, type: Collected['type'], targetId: string) =>
      Boolean(find(userId, type, targetId)),
    countOf: (type: Collected['type'], targetId: string) =>
      all.filter((each) => each.type === type && each.targetId === targetId).length,
    add(userId: string, type: Collected['type'], targetId: string) {
      // Collecting something twice keeps the first entry with its id and place.
      if (!find(userId, type, targetId)) add(userId, type, targetId)
    },
    remove(userId: string, type: Collected['type'], targetId: string) {
      const found = find(userId, type, targetId)
      if (found) all.splice(all.indexOf(found), 1)
    },
  }
}
