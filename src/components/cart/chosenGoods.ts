import type { OrderSkuData } from '@/common/orders/skuData'
import type { ShopInCart } from './useCart'

/**
 * Converts the selected lines of a cart for the order confirmation page. That page reads the order's shop from the
 * first entry, so shops with several lines are sorted before those with one.
 */
export function chosenGoods(shops: ShopInCart[]): Pick<OrderSkuData, 'type' | 'skuData'> {
  const hasSeveral = ({ products }: ShopInCart) => Number(products.length > 1)
  return {
    type: 2,
    skuData: [...shops]
      .sort((a, b) => hasSeveral(b) - hasSeveral(a))
      .map(({ shop_id, name, address = '', products }) => ({
        shop_id,
        name,
        address,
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
          delivery_type: line.delivery ?? 2,
          ...(line.minimum && { buyMinQuantity: line.minimum }),
        })),
      })),
  }
}
