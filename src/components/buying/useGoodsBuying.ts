import { computed, reactive, ref, watch } from 'vue'
import { hideLoading, modal, showLoading, toast, usePage } from '@/kit'
import { cartApi } from '@/common/api/cart'
import { useApi } from '@/common/api/endpoint'
import { renewCartBadge } from '@/common/cart/cartBadge'
import { removeOrderedLines } from '@/common/cart/orderedLines'
import { readDate } from '@/common/dates'
import { eventBus } from '@/common/eventBus'
import { isSignedIn, currentUser } from '@/common/signIn/user'
import { isLoginExpired } from '@/common/reply'
import { useApp } from '@/common/services'
import type { OrderSkuData } from '@/common/orders/skuData'
import { setStored } from '@/common/stored'
import type { LoadedGoods } from '../goods/useGoods'
import { useCountdown } from '../useCountdown'
import { useOnce } from '../useOnce'
import { useSubmit } from '../useSubmit'
import { orderOf, skusOf } from './goodsOrder'
import { saleState } from './saleState'
import { isOutOfStock, quantityFault, type Sku } from './sku'
import { useChoiceSheet } from './useChoiceSheet'

interface Buying {
  onAdded?: () => unknown
  /** Receives the order data instead of the order confirmation page. */
  onOrder?: (data: OrderSkuData) => unknown
}

export type GoodsBuying = ReturnType<typeof useGoodsBuying>

/**
 * Buying on a goods page: selection of a specification and quantity, adding to the cart, and ordering.
 *
 *     const buying = useGoodsBuying(goods)
 *     <buying-bar :buying="buying" />
 *     <bottom-sheet v-model:show="buying.isOpen" label="选择规格"><goods-sku-choice :buying="buying" /></bottom-sheet>
 */
export function useGoodsBuying(goods: LoadedGoods, { onAdded, onOrder }: Buying = {}) {
  const app = useApp()
  const addGoods = useOnce(useApi(cartApi).addCartGoods)
  const page = usePage()

  const skus = computed(() => skusOf(goods))
  const chosenId = ref<string>()
  const chosen = computed(() => skus.value.find(({ id }) => id === chosenId.value) ?? skus.value[0])
  const lowestPrice = computed(() => {
    const prices = skus.value.map(({ price }) => Number(price)).filter(Number.isFinite)
    return prices.length ? Math.min(...prices).toFixed(2) : ''
  })
  /** The lowest price until a specification is selected, which is also the price on the goods' card. */
  const price = computed(() => skus.value.find(({ id }) => id === chosenId.value)?.price ?? lowestPrice.value)
  const quantity = ref(1)
  /** What the open sheet is for. */
  const purpose = ref<'cart' | 'order'>('order')
  const { isOpen, startOrdering } = useChoiceSheet()
  watch(isOpen, (open) => {
    // The sheet preselects a specification and shows its price. From then on the page shows the same price.
    chosenId.value ??= chosen.value?.id
    // Reset a quantity that cannot be bought.
    if (!open && quantityFault(quantity.value, chosen.value?.stock)) quantity.value = 1
  })

  const moment = (text: string | undefined) => (goods.visit.flashSale ? readDate(text)?.getTime() : undefined)
  const untilStart = useCountdown(() => moment(goods.record?.startTimePeriod))
  const untilEnd = useCountdown(() => moment(goods.record?.countDown))
  const state = computed(() => {
    const isOver = !untilEnd.total && moment(goods.record?.countDown) !== undefined
    return saleState(goods, untilStart.total ? 'before' : isOver ? 'after' : 'within')
  })
  /** The cart supports only goods on regular terms. */
  const fitsCart = computed(() => {
    const { isShared, anchorId, productType, flashSale } = goods.visit
    return !flashSale && !isShared && !goods.supportsPoints && !anchorId && productType !== '3'
  })
  /** Whether the sale state has loaded. */
  const isLoaded = computed(() => state.value !== 'loading' && state.value !== 'lost')

  const requestSignIn = () =>
    app.$common.requireLogin({ returnTo: { type: 'navigateTo', url: page.address } })

  function open(newPurpose: 'cart' | 'order') {
    purpose.value = newPurpose
    isOpen.value = true
  }

  /** Whether the goods may be added to the cart. Shows the reason if not. */
  async function canAddToCart() {
    const { visit, record } = goods
    if (!isLoaded.value) return false
    if (visit.salesmanId && record?.productType === 3) void toast('该商品不能加入购物车！')
    else if (visit.flashSale || skus.value.every(isOutOfStock)) void toast('当前商品已售罄!')
    else if (!isSignedIn()) void requestSignIn()
    // Goods in the cart are shipped as parcels, which is delivery type 2.
    else if (record?.delivery_type?.split(',').includes('2')) return true
    else await modal(page, { content: '不支持加入购物车', showCancel: false, confirmText: '我已知悉' })
    return false
  }
  async function openForCart() {
    if (await canAddToCart()) open('cart')
  }

  function openForOrder() {
    // In a flash sale, guests sign in after they have made their selection.
    if (goods.visit.flashSale || isSignedIn()) open('order')
    else void requestSignIn()
  }

  const confirm = useSubmit(async () => {
    const { record } = goods
    const sku = chosen.value
    if (!record || !sku) return toast('请选择规格')
    const fault = quantityFault(quantity.value, sku.stock)
    if (fault) return toast(fault)
    if (purpose.value === 'cart') return addToCart(sku)
    const { data, page: confirmation } = orderOf(goods, record, sku, quantity.value)
    if (onOrder) {
      isOpen.value = false
      return onOrder(data)
    }
    setStored('skuData', data)
    startOrdering()
    app.$common.routerJump(confirmation)
  })

  async function addToCart({ id: repositoryId }: Sku) {
    const user = currentUser()
    if (!(await canAddToCart()) || !user) return
    isOpen.value = false
    showLoading('', false)
    await removeOrderedLines(app, 'shopping')
    const reply = await addGoods({ userId: user.userId, repositoryId, count: quantity.value })
    hideLoading()
    eventBus.emit('cartChanged')
    if (!reply) return
    // After an expired login, the user finds the sheet as it was.
    if (isLoginExpired(reply.code)) isOpen.value = true
    await toast(reply.message)
    await renewCartBadge(app)
    if (reply.success) await onAdded?.()
  }

  return reactive({
    goods,
    state,
    skus,
    lowestPrice,
    price,
    chosen,
    quantity,
    purpose,
    isOpen,
    choose: (sku: Sku | undefined) => (chosenId.value = sku?.id),
    setQuantity: (wanted: number) => (quantity.value = wanted),
    fitsCart,
    isLoaded,
    untilStart,
    untilEnd,
    openForCart,
    openForOrder,
    confirm,
  })
}
