import { shallowReactive } from 'vue'
import { readQuery, toast, type Query } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import { goodsApi, type GoodsRecord, type GoodsStock } from '@/common/api/goods'
import { isSignedIn } from '@/common/navigation'
import { dataOf, Told } from '@/common/reply'
import type { Sku } from '../buying/sku'
import { readVisit, type GoodsVisit } from './goodsVisit'

/** What is known of goods that somebody looks at. */
export interface Goods {
  visit: GoodsVisit
  record?: GoodsRecord
  /** Specifications with their stock and price. A flash sale has them in the record. */
  stock?: GoodsStock
  /** Can be paid for with points. */
  supportsPoints: boolean
}

/** Goods with what has been chosen of them, as one page hands them to another. */
export interface GoodsInHand {
  goods: Goods
  sku: Sku | undefined
  quantity: number
}

export type LoadedGoods = ReturnType<typeof useGoods>

/**
 * The goods that a page's query names. The servers' replies come in any order.
 *
 *   const goods = useGoods()
 *   onLoad(goods.load)
 */
export function useGoods() {
  const api = useApi(goodsApi)
  let asked: Query = {}

  const goods = shallowReactive({
    visit: readVisit({}),
    record: undefined as GoodsRecord | undefined,
    stock: undefined as GoodsStock | undefined,
    supportsPoints: false,
    /** They are not in the mall any more. */
    gone: false,
    /** An answer did not come. */
    failed: false,

    async load(query: Query = asked) {
      asked = query
      goods.failed = false
      try {
        const followed = await followShare(query)
        goods.gone = !followed
        if (!followed) return
        const visit = readVisit(followed)
        goods.visit = visit
        const { salesmanId, shareIdentity, id } = visit
        if (salesmanId && shareIdentity && isSignedIn())
          void report({ salesmanId, shareIdentity, productId: id })
        await Promise.all([loadRecord(visit), visit.flashSale || loadStock(visit)])
      } catch (error) {
        if (!(error instanceof Told)) throw error
        goods.failed = true
      }
    },
  })

  /** A salesperson's code holds a key in place of the goods. */
  async function followShare(query: Query) {
    if (query.id || query.productType !== '3' || !query.scene) return query
    const reply = await api.getProductShareParams({ shareIdentity: query.scene })
    if (reply.success && reply.data) return readQuery(reply.data)
    return void toast(reply.message)
  }

  async function report(share: { salesmanId: string; shareIdentity: string; productId: string }) {
    const reply = await api.sellShare(share).catch(() => undefined)
    if (reply?.success === false) void toast(reply.message)
  }

  async function loadRecord({ id, flashSale, isShared }: GoodsVisit) {
    const reply = flashSale
      ? await api.getActivityProductById({ goodsId: id, isToday: flashSale.isToday })
      : await api.queryGoodsDetailedTwos({ goods_id: id, isSharedGoods: Number(isShared) })
    if (!reply.success) void toast(reply.message)
    const record = reply.success && reply.data
    goods.gone = !record || record.sold_out === 0
    if (record) goods.record = record
  }

  async function loadStock({ id, isShared }: GoodsVisit) {
    const [stock, points] = await Promise.all([
      api.queryGoodsSalesVolumes({ goods_id: id, isSharedGoods: Number(isShared) }),
      isShared ? undefined : dataOf(api.getProductById({ goodsId: id })),
    ])
    goods.supportsPoints = Boolean(points?.supportPoints)
    if (stock.success && stock.data) goods.stock = stock.data
    else void toast(stock.message)
  }

  return goods
}
