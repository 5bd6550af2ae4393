import { addressOf } from '@/kit'
import type { Goods } from './useGoods'

/** The page of the goods' shop. What a salesperson recommends belongs to the service zone. */
export const shopAddress = ({ visit, record }: Goods) =>
  addressOf(visit.salesmanId ? '/pages_service/goodProductsZone/store' : '/pages_other/shop', {
    shopId: record?.shop?.id,
  })
