import { addressOf } from '@/kit'
import type { CollectEntry } from '@/common/api/collections'
import { $globalData } from '@/common/settings'

const defaultLogo = `${$globalData.imgurlVrel}test/static/ic_logo.png`

/** Returns the name, the picture and the page of a collected product or shop. */
export const collectedPreview = (entry: CollectEntry) =>
  entry.type === 'PRODUCT'
    ? {
        name: entry.productName ?? '',
        picture: entry.productImageUrl,
        to: addressOf('/pages_goods/detail', { id: entry.productId }),
      }
    : {
        name: entry.shopName,
        picture: entry.shopLogo || defaultLogo,
        to: addressOf('/pages_other/shop', { shopId: entry.shopId }),
      }
