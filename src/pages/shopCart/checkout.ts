import type { CartLine, CartRemoval, CartShop } from '@/common/api/cart'
import type { OrderSkuData } from '@/common/skuData'

export const linesToRemove = (lines: CartLine[]): CartRemoval =>
  lines.map(({ id, count }) => ({ repositoryId: id, count }))

/**
 * The chosen lines as the confirmation of an order takes them over. It reads the order's shop from the first: shops
 * with several lines go before those with one.
 */
export function chosenGoods(shops: CartShop[]): OrderSkuData {
  const hasSeveral = ({ products }: CartShop) => Number(products.length > 1)
  return {
    type: 2,
    skuData: [...shops]
      .sort((a, b) => hasSeveral(b) - hasSeveral(a))
      .map(({ shop_id, name, products }) => ({
        shop_id,
        name,
        // What is in the cart comes by parcel: nobody picks it up.
        address: '',
        arr: products.map((line) => ({
          goodsid: line.id,
          id: line.product_id,
          img: line.image_url,
          tit: line.product_name,
          g: line.product_detail_group_name,
          price: line.price,
          skuNum: line.count,
          count: line.kcount,
          is_one: line.is_one,
          delivery_type: 2,
        })),
      })),
  }
}
