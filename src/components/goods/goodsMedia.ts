import type { GoodsRecord } from '@/common/api/goods'
import { partsOf } from '@/common/lists'

/** A picture or video of goods. */
export interface GoodsMedium {
  address: string
  isVideo: boolean
}

const isVideoFile = (address: string) => address.includes('.mp4')

/** Returns the gallery without duplicates: servers may list a picture in both fields. */
export function goodsMedia({ productImages, productImg }: GoodsRecord): GoodsMedium[] {
  const media = [
    ...(productImages ?? [])
      .filter(({ imageUrl }) => imageUrl)
      .map(({ imageUrl, mediaTypeEnum }) => ({
        address: imageUrl,
        isVideo: mediaTypeEnum === 'VIDEO' || isVideoFile(imageUrl),
      })),
    ...partsOf(productImg).map((address) => ({ address, isVideo: isVideoFile(address) })),
  ]
  return media.filter(({ address }, index) => media.findIndex((each) => each.address === address) === index)
}

export const goodsPicture = (record: GoodsRecord) =>
  goodsMedia(record).find(({ isVideo }) => !isVideo)?.address ?? ''
