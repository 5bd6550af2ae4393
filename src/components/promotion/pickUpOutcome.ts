import type { Yuan } from '@/common/api/goods'

/** What came of a wish to have goods sent home. */
export interface PickUpOutcome {
  success: boolean
  /** How many units. */
  pickNum: number
  /** The goods. */
  shopName: string
  pickPrice: Yuan
  serialNumber?: string
  createTime?: string
}
