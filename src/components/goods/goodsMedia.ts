import type { GoodsRecord } from '@/common/api/goods'
import { partsOf } from '@/common/lists'

/** A picture of goods, or a video among them. */
export interface GoodsMedium {
  address: string
  isVideo: boolean
}

/** Servers may name one picture in both places: it shows once. */
export function goodsMedia({ productImages, productImg }: GoodsRecord): GoodsMedium[] {
  const media = [
    ...(productImages ?? [])
      .filter(({ imageUrl }) => imageUrl)
      .map(({ imageUrl, mediaTypeEnum }) => ({
        address: imageUrl,
        isVideo: mediaTypeEnum === 'VIDEO' || imageUrl.includes('.mp4'),
      })),
    ...partsOf(productImg).map((address) => ({ address, isVideo: false })),
  ]
  return media.filter(({ address }, index) => media.findIndex((each) => each.address === address) === index)
}

export const goodsPicture = (record: GoodsRecord) =>
  goodsMedia(record).find(({ isVideo }) => !isVideo)?.address ?? ''
