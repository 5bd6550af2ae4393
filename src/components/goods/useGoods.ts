import { shallowReactive } from 'vue'
import { readQuery, toast, type Query } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import { goodsApi, type GoodsRecord, type GoodsStock } from '@/common/api/goods'
import type { GoodsPreview } from '@/common/goods/goodsCard'
import { isSignedIn } from '@/common/signIn/user'
import { resultOf, type Failure } from '@/common/reply'
import type { Sku } from '../buying/sku'
import { latestResult } from '../latestResult'
import { useSignInReturn } from '../useSignInReturn'
import { readGoodsVisit, resolveGoodsVisit, type GoodsVisit } from './goodsVisit'

/** The loaded data of a goods page. */
export interface Goods {
  visit: GoodsVisit
  record?: GoodsRecord
  /** Specifications with stock and price. Flash sale goods have them in the record. */
  stock?: GoodsStock
  /** Whether points are accepted as payment. Undefined until it has loaded. */
  supportsPoints?: boolean
  /** The stock could not be loaded. */
  stockFailed?: boolean
}

/** Goods with the selected specification, as passed from one page to another. */
export interface SelectedGoods {
  goods: Pick<Goods, 'record' | 'stock' | 'supportsPoints'>
  sku: Sku | undefined
  quantity: number
}

export type LoadedGoods = ReturnType<typeof useGoods>

/**
 * Loads the goods in the page's query. Each response is shown as soon as it arrives.
 *
 *     const goods = useGoods()
 *     onLoad(goods.load)
 *
 * With `reportsShare`, the first load also reports the salesperson's share that led to the goods.
 */
export function useGoods({ reportsShare = false } = {}) {
  const api = useApi(goodsApi)
  let lastQuery: Query = {}
  let hasReported = !reportsShare

  const goods = shallowReactive({
    visit: readGoodsVisit({}),
    /** What the tapped goods card has already shown. */
    preview: {} as GoodsPreview,
    record: undefined as GoodsRecord | undefined,
    stock: undefined as GoodsStock | undefined,
    stockFailed: false,
    supportsPoints: undefined as boolean | undefined,
    /** The goods are no longer sold. */
    isOffShelf: false,
    /** Why the goods could not be loaded. */
    failed: undefined as Failure | undefined,

    /** Loads the goods, or reloads them. Existing data stays until the new responses arrive. */
    async load(query: Query = lastQuery) {
      lastQuery = query
      goods.visit = visitBy(query)
      goods.failed = undefined
      goods.stockFailed = false
      const resolvedQuery = isShareKey(query) ? await resolveShareKey(query.scene) : query
      if (!resolvedQuery) return
      lastQuery = resolvedQuery
      const visit = (goods.visit = visitBy(resolvedQuery))
      const { salesmanId, shareIdentity, id } = visit
      if (salesmanId && shareIdentity && isSignedIn() && !hasReported) {
        hasReported = true
        void report({ salesmanId, shareIdentity, productId: id })
      }
      await Promise.all([loadRecord(visit), loadStock(visit), loadPoints(visit)])
    },
  })

  /** A reload keeps the terms of sale that the loaded record has corrected. */
  function visitBy(query: Query) {
    const visit = readGoodsVisit(query)
    return goods.record ? resolveGoodsVisit(visit, goods.record) : visit
  }

  async function resolveShareKey(shareIdentity = '') {
    const { reply, failure } = await resultOf(api.getProductShareParams({ shareIdentity }))
    if (reply?.data) return readQuery(reply.data)
    handleMissingRecord(failure)
    return undefined
  }

  async function report(share: { salesmanId: string; shareIdentity: string; productId: string }) {
    const { failure } = await resultOf(api.sellShare(share))
    if (failure?.message) void toast(failure.message)
  }

  /** Whether other goods were requested in the meantime, so that this response is outdated. */
  const isOutdated = (id: string) => id !== goods.visit.id

  // The user may collect the goods during the request.
  const latestRecord = latestResult(() => goods.record)
  async function loadRecord({ id, flashSale, isShared }: GoodsVisit) {
    const result = await latestRecord(() =>
      flashSale
        ? api.getActivityProductById({ goodsId: id, isToday: flashSale.isToday })
        : api.queryGoodsDetailedTwos({ goods_id: id, isSharedGoods: Number(isShared) }),
    )
    if (!result || isOutdated(id)) return
    const { reply, failure } = result
    if (!reply?.data) return handleMissingRecord(failure)
    goods.isOffShelf = reply.data.sold_out === 0
    goods.visit = resolveGoodsVisit(goods.visit, reply.data)
    goods.record = reply.data
  }

  function handleMissingRecord(failure: Failure = { reason: 'missing', message: '商品不存在' }) {
    if (goods.record) void toast(failure.message)
    else goods.failed = failure
  }

  async function loadStock({ id, isShared, flashSale }: GoodsVisit) {
    if (flashSale) return
    const ask = api.queryGoodsSalesVolumes({ goods_id: id, isSharedGoods: Number(isShared) })
    const { reply, failure } = await resultOf(ask)
    if (isOutdated(id)) return
    if (reply?.data) goods.stock = reply.data
    else goods.stockFailed = true
    if (failure?.reason === 'refused') void toast(failure.message)
  }

  async function loadPoints({ id, isShared, flashSale }: GoodsVisit) {
    if (flashSale) return
    const points = isShared ? undefined : await resultOf(api.getProductById({ goodsId: id }))
    if (isOutdated(id)) return
    goods.supportsPoints = Boolean(points?.reply?.data?.supportPoints)
  }

  useSignInReturn(
    () => goods.stockFailed,
    () => goods.load(),
  )
  return goods
}

/**
 * Whether the query comes from a salesperson's QR code or passphrase, which contains a share key instead of the goods.
 */
const isShareKey = ({ id, productType, scene = '' }: Query) =>
  !id && scene !== '' && (productType === '3' || !scene.includes('='))
