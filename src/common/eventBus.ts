import { onScopeDispose } from 'vue'
import { createEmitter } from '@/kit'
import type { AddressForm, AddressRecord } from './api/address'

/**
 * Events between pages, by name, with their payload. An area declares its own beside the code that owns them: `declare
 * module '@/common/eventBus' { interface AppEvents { draftSaved: { id: string } } }`
 */
export interface AppEvents {
  /** An address was selected for an order that is being placed. */
  checkAddress: { address: AddressRecord }
  /** The user has changed or added an address. A new address has no id yet. */
  addressSaved: AddressForm & { id?: string }
  /** Goods have been added to a cart on another page, or ordered from it. */
  cartChanged: void
  /** The address of a paid order has changed; `address` is the new one as text. */
  setAddress: { address: string }
  /** The user has followed or unfollowed a shop. */
  isFollow: { shopId: string; isFollow: boolean }
  /** A short video's number of likes has changed. */
  updateLikeCounts: { id: string; giveNum: number; isPraise: boolean }
  /** An order placed in a live room was paid. */
  paySuccess: void
}

type PayloadOf<Payload> = Payload extends void ? [] : [payload: Payload]

/** An event bus whose events have typed payloads. */
export function createBus<Events>() {
  const emitter = createEmitter()
  return {
    emit: <Name extends keyof Events & string>(name: Name, ...payload: PayloadOf<Events[Name]>) =>
      emitter.emit(name, ...payload),
    /** Returns a function that unsubscribes. */
    on: <Name extends keyof Events & string>(name: Name, handler: (payload: Events[Name]) => void) =>
      emitter.on(name, handler),
  }
}

export const eventBus = createBus<AppEvents>()

/** Handles an event as long as the page exists, even while other pages cover it. */
export const useEvent = <Name extends keyof AppEvents>(
  name: Name,
  handler: (payload: AppEvents[Name]) => void,
) => onScopeDispose(eventBus.on(name, handler))
