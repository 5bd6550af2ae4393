import { addressOf } from '@/kit'
import type { GoodsRecord } from '@/common/api/goods'
import type { Goods } from './useGoods'

/** The id of the shop that sells the goods. */
export const shopIdOf = (record: GoodsRecord | undefined) => record?.shop?.id || record?.shop_id

/** Returns the page of the shop that sells the goods. Goods recommended by a salesperson have their own shop page. */
export const shopAddress = ({ visit, record }: Goods) =>
  addressOf(visit.salesmanId ? '/pages_service/goodProductsZone/store' : '/pages_other/shop', {
    shopId: shopIdOf(record),
  })
