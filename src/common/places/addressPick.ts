import type { AddressPickMode } from '../api/address'

/** What the page that changes an order's address is told. */
export interface AddressPickRequest {
  payStatus: AddressPickMode
  /** The paid order; empty for one that is being placed. */
  orderId: string
  /** The order's present address, and who receives the goods there. */
  addreess: string
  consigneeName: string
  consigneePhone: string
}

declare module '../stored' {
  interface Stored {
    /** The request as JSON, while that page is open: a form that was opened there leads back to it. */
    fromAddressSelected: { oredrInfo: string }
  }
}
