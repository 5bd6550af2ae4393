import type { AddressPickMode } from '../api/address'

/** Parameters of the page that changes an order's address. */
export interface AddressPickRequest {
  payStatus: AddressPickMode
  /** Id of a paid order; empty while the order is being placed. */
  orderId: string
  /** The order's current address and recipient. */
  addreess: string
  consigneeName: string
  consigneePhone: string
}

declare module '../stored' {
  interface Stored {
    /** The request as JSON while that page is open, so that an address form opened there can return to it. */
    fromAddressSelected: { oredrInfo: string }
  }
}
