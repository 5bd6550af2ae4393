import { computed, reactive, ref } from 'vue'
import { toast, usePage } from '@/kit'
import type { DirectGoods } from '@/common/api/directSales'
import { isSignedIn } from '@/common/signIn/user'
import { useApp } from '@/common/services'
import { setStored } from '@/common/stored'
import { isOutOfStock, quantityFault, type Sku } from '@/components/buying/sku'
import { useChoiceSheet } from '@/components/buying/useChoiceSheet'

/** The selected specification and quantity of goods. Confirming opens the order page. */
export function useDirectBuying(
  goods: () => DirectGoods | undefined,
  terms: { salesmanId: string | undefined; channel: 1 | 2 },
) {
  const { $common } = useApp()
  const page = usePage()
  const { isOpen, startOrdering } = useChoiceSheet()
  const chosenId = ref<string>()
  const quantity = ref(1)

  const specifications = computed(() => goods()?.productRepositoryList ?? [])
  const picture = computed(() => goods()?.productImageList?.[0]?.productImageUrl ?? '')
  /** In the zone, the mall's own store does not sell less than the minimum. */
  const hasMinimum = computed(() => terms.channel === 1 && goods()?.isDefaultFranchise === true)
  const skus = computed(() =>
    specifications.value.map(
      ({ repositoryId: id, repositoryName: name, price, count, buyMinQuantity }): Sku => ({
        id,
        name,
        price,
        stock: count,
        picture: picture.value,
        minimum: hasMinimum.value ? buyMinQuantity : undefined,
      }),
    ),
  )
  const chosen = computed(() => skus.value.find(({ id }) => id === chosenId.value))
  const specification = computed(() =>
    specifications.value.find(({ repositoryId }) => repositoryId === chosenId.value),
  )

  function choose(sku: Sku | undefined) {
    chosenId.value = sku?.id
    quantity.value = Math.max(quantity.value, sku?.minimum ?? 1)
  }

  function open() {
    if (!isSignedIn()) return $common.requireLogin({ returnTo: { type: 'navigateTo', url: page.address } })
    choose(skus.value.find((sku) => !isOutOfStock(sku)) ?? skus.value[0])
    isOpen.value = true
    return undefined
  }

  function confirm() {
    const [record, wanted] = [goods(), specification.value]
    if (!record || !wanted) return toast('请选择规格')
    const fault = quantityFault(quantity.value, wanted.count)
    if (fault) return toast(fault)
    setStored('skuData', {
      type: 1,
      productType: 3,
      buyMinQuantity: wanted.buyMinQuantity,
      ...terms,
      isDefaultFranchise: record.isDefaultFranchise,
      skuData: [
        {
          shop_id: record.shopId,
          name: record.shopName,
          address: record.shopAddress,
          arr: [
            {
              count: wanted.count ?? quantity.value,
              img: picture.value,
              tit: record.productName,
              g: wanted.repositoryName,
              price: wanted.price,
              goodsid: wanted.repositoryId,
              id: wanted.productId,
              skuNum: quantity.value,
              postage: wanted.postage,
              is_one: 1,
              delivery_type: '',
            },
          ],
        },
      ],
    })
    startOrdering()
    return $common.routerJump('/pages_service/goodProductsZone/confirmOrder')
  }

  return reactive({
    isOpen,
    skus,
    chosen,
    quantity,
    sentFrom: computed(() => specification.value?.buyMinQuantity),
    choose,
    open,
    confirm,
  })
}
