import type { AddressRecord } from '@/common/api/address'

/** What the page that changes an address is told. */
export interface PlaceToChange {
  address: AddressRecord
  /** Of goods that are to be sent; without it a form waits for the address. */
  pickUp?: string
}

declare module '@/common/eventBus' {
  interface AppEvents {
    /** Goods go to another address. */
    setAddLoation: { locationInfo: AddressRecord }
  }
}
