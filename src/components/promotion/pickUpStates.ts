import type { PickupRecord } from '@/common/api/promotionPickUps'
import type { CodeTable } from '@/common/orders/states'

declare module '@/common/eventBus' {
  interface AppEvents {
    /** The page of a delivery has loaded its state. */
    pickUpLoaded: Pick<PickupRecord, 'serialNumber' | 'logisticsStatus' | 'check_state'>
  }
}

/** The server's codes for the state of a delivery. */
export const pickUpStates = {
  toShip: 1,
  toReceive: 2,
  received: 3,
  /** The owner has asked to cancel the delivery and keep the units. `cancellationStates` has the details. */
  cancelling: 7,
} as const

const states: CodeTable = {
  1: '待发货',
  2: '待收货',
  3: '已完成',
  5: '待退款',
  6: '已退款',
}

/** State of a request to cancel a delivery. */
export const cancellationStates = { requested: 1, approved: 2, refused: 3, withdrawn: 4 } as const
const cancellations: CodeTable = {
  1: '取消提货申请中',
  2: '取消提货成功',
  3: '取消提货失败',
  4: '已撤销取消提货',
}
/** The same codes as the result of a review. */
export const reviewTexts: CodeTable = { 1: '待审核', 2: '已通过', 3: '已驳回', 4: '已撤销' }

export const pickUpText = (state: number, check = 0) =>
  (state === pickUpStates.cancelling ? cancellations[check] : states[state]) ?? ''
