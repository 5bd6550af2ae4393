import { onScopeDispose } from 'vue'
import { createEmitter } from '@/kit'
import type { AddressForm, AddressRecord } from './api/address'

/**
 * What pages tell each other, by name, with what they say. An area adds its own beside the code that owns them:
 * `declare module '@/common/eventBus' { interface AppEvents { draftSaved: { id: string } } }`
 */
export interface AppEvents {
  /** An address has been chosen for an order that is being placed. */
  checkAddress: { address: AddressRecord }
  /** The user has changed an address of his book, or added one, which has no id yet. */
  addressSaved: AddressForm & { id?: string }
  /** Goods of a cart have been ordered, and leave it. */
  cartOrdered: void
  /** A paid order goes to another address; `address` is the new one as a text. */
  setAddress: { address: string }
  /** A member's order has been judged (6), or a refund asked for (11). */
  shippingState: { type: 1; id: string; data: 6 | 11 }
  /** A member's order has a new state; `data` is its text. */
  SearchOnevent: { type: 1; id: string; data: string }
  /** The shop has shipped an order (1) or reviewed its refund (2). */
  SearchOneventAll: { type: 1; id: string } | { type: 2; id: string; data: number }
  /** A voucher or quick-sale order has been delivered, or its parcel changed. */
  setUpdeliver: { id?: string; currTabInd?: number }
  setSupplierOrder: { id: string; currTabInd: number }
  /** A purchase order has been received. */
  setchangeOrderList: { id: string }
  /** A promotion order has been received. */
  Oredwstatus: { type: 1; id: string }
  /** A shop is followed, or no longer. */
  isFollow: { shopId: string; isFollow: boolean }
  /** A short video has a new number of likes. */
  updateLikeCounts: { id: string; giveNum: number; isPraise: boolean }
  /** The order of a live room has been paid. */
  paySuccess: void
}

type Said<Payload> = Payload extends void ? [] : [payload: Payload]

/** Events by name, with what each says. */
export function createBus<Events>() {
  const emitter = createEmitter()
  return {
    emit: <Name extends keyof Events & string>(name: Name, ...said: Said<Events[Name]>) =>
      emitter.emit(name, ...said),
    /** Gives the function that ends the subscription. */
    on: <Name extends keyof Events & string>(name: Name, handler: (payload: Events[Name]) => void) =>
      emitter.on(name, handler),
  }
}

export const eventBus = createBus<AppEvents>()

/** Hears an event for as long as the page lives, also while other pages cover it. */
export const useEvent = <Name extends keyof AppEvents>(
  name: Name,
  handler: (payload: AppEvents[Name]) => void,
) => onScopeDispose(eventBus.on(name, handler))
