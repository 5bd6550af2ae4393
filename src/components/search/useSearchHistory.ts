import { reactive, ref } from 'vue'
import { onShow } from '@/kit'
import { dropStored, getStored, setStored, type Stored } from '@/common/stored'

declare module '@/common/stored' {
  interface Stored {
    /** What has been searched for among goods and shops, the last first. */
    searchGoodsOrShoprecord: string[]
    /** The same for what the user has collected. */
    searchCollectRecord: string[]
    /** Among what a franchise store has bought. */
    stockSearchRecord: string[]
    /** In the promotion market. */
    tobruSearchKeyList: string[]
    /** And for what a franchise store can buy. */
    searchPurchaseRecord: string[]
    /** Among restaurants, also among those that one has collected. */
    meal_coupon_search_history: string[]
    /** For goods that makers sell directly: in their zone, and in one shop. */
    vuzeSearchKeyList: string[]
    vuzeStoreSearchKeyList: string[]
    /** For short videos and live rooms. */
    searchHistory: string[]
  }
}

/** The keys under which searches keep their last words. */
export type SearchHistoryKey = {
  [Key in keyof Stored]: Stored[Key] extends string[] ? Key : never
}[keyof Stored]

/** Some keep only so many. */
const most: { [Key in SearchHistoryKey]?: number } = {
  meal_coupon_search_history: 10,
  searchHistory: 10,
}

/** These call it a history, the others a record. */
const histories: SearchHistoryKey[] = [
  'meal_coupon_search_history',
  'searchHistory',
  'tobruSearchKeyList',
  'vuzeSearchKeyList',
  'vuzeStoreSearchKeyList',
]

/** What has been searched for on this phone, the last first. Pages with the same key share it. */
export function useSearchHistory(key: SearchHistoryKey) {
  const read = () => {
    const kept = getStored(key)
    return Array.isArray(kept) ? kept : []
  }
  const all = ref(read())
  onShow(() => (all.value = read()))
  return reactive({
    all,
    title: histories.includes(key) ? '搜索历史' : '搜索记录',
    add(words: string) {
      if (!words.trim()) return
      all.value = [words, ...read().filter((each) => each !== words)].slice(0, most[key])
      setStored(key, all.value)
    },
    clear() {
      all.value = []
      dropStored(key)
    },
  })
}
