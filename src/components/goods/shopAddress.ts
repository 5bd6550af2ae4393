import { addressOf } from '@/kit'
import type { Goods } from './useGoods'

/** Returns the page of the shop that sells the goods. Goods recommended by a salesperson have their own shop page. */
export const shopAddress = ({ visit, record }: Goods) =>
  addressOf(visit.salesmanId ? '/pages_service/goodProductsZone/store' : '/pages_other/shop', {
    shopId: record?.shop?.id,
  })
