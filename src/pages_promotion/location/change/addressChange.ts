import type { AddressRecord } from '@/common/api/address'

/** Data for the page that changes a delivery address. */
export interface AddressChange {
  address: AddressRecord
  /** Id of an existing delivery. Without it, the address goes back to the application form. */
  pickUp?: string
}

declare module '@/common/eventBus' {
  interface AppEvents {
    /** The user has selected another delivery address. */
    setAddLoation: { locationInfo: AddressRecord }
    /** The user has added an address to the market's address book. */
    marketAddressAdded: void
  }
}
