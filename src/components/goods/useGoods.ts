import { shallowReactive } from 'vue'
import { readQuery, toast, type Query } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import { goodsApi, type GoodsRecord, type GoodsStock } from '@/common/api/goods'
import type { GoodsPreview } from '@/common/goods/goodsCard'
import { isSignedIn } from '@/common/navigation'
import { resultOf, type Failure } from '@/common/reply'
import type { Sku } from '../buying/sku'
import { readGoodsVisit, resolveGoodsVisit, type GoodsVisit } from './goodsVisit'

/** What is known of goods that somebody looks at. */
export interface Goods {
  visit: GoodsVisit
  record?: GoodsRecord
  /** Specifications with their stock and price. A flash sale has them in the record. */
  stock?: GoodsStock
  /** Can be paid for with points; undefined until that is known. */
  supportsPoints?: boolean
  /** The stock did not come. */
  stockFailed?: boolean
}

/** Goods with what has been chosen of them, as one page hands them to another. */
export interface GoodsInHand {
  goods: Pick<Goods, 'record' | 'stock' | 'supportsPoints'>
  sku: Sku | undefined
  quantity: number
}

export type LoadedGoods = ReturnType<typeof useGoods>

/**
 * The goods that a page's query names. Each answer fills its own place when it comes.
 *
 *   const goods = useGoods()
 *   onLoad(goods.load)
 *
 * `reportsShare` tells the mall, once, by which salesperson's share somebody has come to them.
 */
export function useGoods({ reportsShare = false } = {}) {
  const api = useApi(goodsApi)
  let asked: Query = {}
  let hasReported = !reportsShare

  const goods = shallowReactive({
    visit: readGoodsVisit({}),
    /** What the person has seen of them already. */
    glimpse: {} as GoodsPreview,
    record: undefined as GoodsRecord | undefined,
    stock: undefined as GoodsStock | undefined,
    stockFailed: false,
    supportsPoints: undefined as boolean | undefined,
    /** They are not in the mall any more. */
    gone: false,
    /** Why there is nothing to show of them. */
    failed: undefined as Failure | undefined,

    /** Asks again when called again; what is there stays until the new answers have come. */
    async load(query: Query = asked) {
      asked = query
      goods.visit = visitBy(query)
      goods.failed = undefined
      goods.stockFailed = false
      const followed = isShareKey(query) ? await followShare(query.scene) : query
      if (!followed) return
      asked = followed
      const visit = (goods.visit = visitBy(followed))
      const { salesmanId, shareIdentity, id } = visit
      if (salesmanId && shareIdentity && isSignedIn() && !hasReported) {
        hasReported = true
        void report({ salesmanId, shareIdentity, productId: id })
      }
      await Promise.all([loadRecord(visit), loadStock(visit), loadPoints(visit)])
    },
  })

  /** What the record has settled holds while it is asked for again. */
  function visitBy(query: Query) {
    const visit = readGoodsVisit(query)
    return goods.record ? resolveGoodsVisit(visit, goods.record) : visit
  }

  async function followShare(shareIdentity = '') {
    const { reply, failure } = await resultOf(api.getProductShareParams({ shareIdentity }))
    if (reply?.data) return readQuery(reply.data)
    miss(failure)
    return undefined
  }

  async function report(share: { salesmanId: string; shareIdentity: string; productId: string }) {
    const { failure } = await resultOf(api.sellShare(share))
    if (failure?.message) void toast(failure.message)
  }

  /** Others have been asked for since: a late answer is not theirs. */
  const isPast = (id: string) => id !== goods.visit.id

  async function loadRecord({ id, flashSale, isShared }: GoodsVisit) {
    const { reply, failure } = await resultOf(
      flashSale
        ? api.getActivityProductById({ goodsId: id, isToday: flashSale.isToday })
        : api.queryGoodsDetailedTwos({ goods_id: id, isSharedGoods: Number(isShared) }),
    )
    if (isPast(id)) return
    if (!reply?.data) return miss(failure)
    goods.gone = reply.data.sold_out === 0
    goods.visit = resolveGoodsVisit(goods.visit, reply.data)
    goods.record = reply.data
  }

  /** Goods that the server does not give are gone; without an answer nobody can tell. */
  function miss(failure: Failure | undefined) {
    if (failure && failure.reason !== 'refused') {
      if (!goods.record) goods.failed = failure
      return
    }
    goods.gone = true
    if (failure) void toast(failure.message)
  }

  async function loadStock({ id, isShared, flashSale }: GoodsVisit) {
    if (flashSale) return
    const ask = api.queryGoodsSalesVolumes({ goods_id: id, isSharedGoods: Number(isShared) })
    const { reply, failure } = await resultOf(ask)
    if (isPast(id)) return
    if (reply?.data) goods.stock = reply.data
    else goods.stockFailed = true
    if (failure?.reason === 'refused') void toast(failure.message)
  }

  async function loadPoints({ id, isShared, flashSale }: GoodsVisit) {
    if (flashSale) return
    const points = isShared ? undefined : await resultOf(api.getProductById({ goodsId: id }))
    if (isPast(id)) return
    goods.supportsPoints = Boolean(points?.reply?.data?.supportPoints)
  }

  return goods
}

/** A salesperson's code holds a key in place of the goods. */
const isShareKey = ({ id, productType, scene }: Query) => !id && productType === '3' && Boolean(scene)
