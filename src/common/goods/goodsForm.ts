import type { GoodsBasics, GoodsSpecification, GoodsSubmission, SkuValues } from '../api/merchantGoods'

export interface GoodsForm extends GoodsBasics {
  goodsSpecFormat: GoodsSpecification[]
  /** What has been typed, by the SKU's name: it outlives a change of the specifications. */
  skus: Record<string, SkuValues>
  /** The goods as the mall knew them when their change began. */
  former: string
  /** What was sent in and has had no answer. */
  unanswered: GoodsSubmission | undefined
}

declare module '../stored' {
  interface Stored {
    /** Goods being published or changed, by their merchant and their id. */
    publishGoodsForm: Record<string, GoodsForm | undefined>
  }
}

export const newForm = (): GoodsForm => ({
  productTypeId: '',
  name: '',
  image_url: '',
  detail: '',
  deliveryType: '2',
  supportNoReasonRefund: 1,
  canBuy: 1,
  goodsSpecFormat: [],
  skus: {},
  former: '',
  unanswered: undefined,
})

/** The largest stock of a SKU. */
export const maxStock = 100_000

/** A SKU for each value of the first specification, or for each pair with the second. */
export function skusOf([first, second]: GoodsSpecification[]) {
  const pairs = (first?.value ?? []).flatMap((one) =>
    second?.value.length ? second.value.map((two) => [one, two]) : [[one]],
  )
  return pairs.map((values) => ({
    productName: values.map(({ spec_value_name }) => spec_value_name).join(';'),
    goodsSpecFormat: values,
  }))
}

export const noValues = (): SkuValues => ({ cost_price: '', price: '', personal_price: '', count: '' })

/** The fields that a form and the mall's record have in common. */
export function basicsOf(goods: GoodsBasics): GoodsBasics {
  const { productTypeId, name, image_url, detail, deliveryType, supportNoReasonRefund, canBuy } = goods
  return { productTypeId, name, image_url, detail, deliveryType, supportNoReasonRefund, canBuy }
}
