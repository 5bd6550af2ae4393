import type { PickupGoodsItem } from '@/common/api/promotionPickUps'

/** How many units of some goods can be delivered, and how many whole boxes they fill. */
export function pickableOf({
  possessNumber = 0,
  cansellNumber = 0,
  boxNum = 1,
  spec_text,
  specText,
}: PickupGoodsItem) {
  const count = possessNumber + cansellNumber
  return { count, unit: spec_text || specText || '', boxes: Math.floor(count / Math.max(1, boxNum)) }
}
