import { reactive, ref } from 'vue'
import { onShow } from '@/kit'
import { isSignedIn } from '@/common/signIn/user'
import { dropStored, getStored, setStored, type Stored } from '@/common/stored'

declare module '@/common/stored' {
  interface Stored {
    /** Searches for goods and shops. All lists: newest first. */
    searchGoodsOrShoprecord: string[]
    /** Searches in the user's favourites. */
    searchCollectRecord: string[]
    /** Searches in the goods that a franchise store has bought. */
    stockSearchRecord: string[]
    /** Searches in the promotion market. */
    tobruSearchKeyList: string[]
    /** Searches in the goods that a franchise store can buy. */
    searchPurchaseRecord: string[]
    /** Searches for restaurants, including those in the user's favourites. */
    meal_coupon_search_history: string[]
    /** Searches for goods sold directly by their producers: in the zone, and in a single shop. */
    vuzeSearchKeyList: string[]
    vuzeStoreSearchKeyList: string[]
    /** Searches for short videos and live rooms. */
    searchHistory: string[]
  }
}

/** Storage keys of search histories. */
export type SearchHistoryKey = {
  [Key in keyof Stored]: Stored[Key] extends string[] ? Key : never
}[keyof Stored]

/** Maximum number of entries, for histories that have one. */
const maxEntries: { [Key in SearchHistoryKey]?: number } = {
  meal_coupon_search_history: 10,
  searchHistory: 10,
}

/** Histories titled "搜索历史" instead of "搜索记录". */
const titledHistory: SearchHistoryKey[] = [
  'meal_coupon_search_history',
  'searchHistory',
  'tobruSearchKeyList',
  'vuzeSearchKeyList',
  'vuzeStoreSearchKeyList',
]

/** A search history stored on this phone, newest first. Pages with the same key share it. */
export function useSearchHistory(key: SearchHistoryKey) {
  const ofMeals = key === 'meal_coupon_search_history'
  const read = () => {
    // Guests do not see what the last user has searched for in the restaurants.
    const kept = (!ofMeals || isSignedIn()) && getStored(key)
    return Array.isArray(kept) ? kept : []
  }
  const all = ref(read())
  onShow(() => (all.value = read()))
  return reactive({
    all,
    clearQuestion: ofMeals
      ? { title: '提示', content: '确定要清空历史搜索记录吗？' }
      : { title: '删除', content: '您确认要全部删除搜索记录吗？' },
    title: titledHistory.includes(key) ? '搜索历史' : '搜索记录',
    add(words: string) {
      if (!words.trim()) return
      all.value = [words, ...read().filter((each) => each !== words)].slice(0, maxEntries[key])
      setStored(key, all.value)
    },
    clear() {
      all.value = []
      dropStored(key)
    },
  })
}
