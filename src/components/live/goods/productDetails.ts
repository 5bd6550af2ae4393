import type { ProductDetails } from '@/common/api/goods'
import type { OrderSkuData } from '@/common/orders/skuData'
import type { Sku } from '../../buying/sku'

/** Returns the specifications to choose from. Whether one can be bought depends on its stock alone. */
export const skusOfDetails = ({ productRepositoryList = [], productImage }: Partial<ProductDetails>): Sku[] =>
  productRepositoryList.map(({ repositoryId, repositoryName, price, count }) => ({
    id: repositoryId,
    name: repositoryName,
    price,
    stock: count,
    picture: productImage ?? '',
  }))

/** Returns the data for the order form. */
export function orderOfDetails(
  id: string,
  details: ProductDetails,
  sku: Sku,
  quantity: number,
): OrderSkuData {
  const { productName, productImage, deliveryType, shopId = '', shopName, shopAddress } = details
  return {
    type: 1,
    skuData: [
      {
        shop_id: shopId,
        name: shopName,
        address: shopAddress,
        arr: [
          {
            goodsid: sku.id,
            id,
            price: sku.price,
            count: sku.stock ?? quantity,
            skuNum: quantity,
            is_one: 1,
            delivery_type: deliveryType,
            img: productImage,
            tit: productName,
            g: sku.name,
          },
        ],
      },
    ],
  }
}
