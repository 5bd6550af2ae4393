/** What a shop's code orders: its id, and specifications with their numbers. */
export interface ScanOrderQr {
  shopId: number | string
  pData: { p: number | string; n: number }[]
}

declare module './stored' {
  interface Stored {
    /** The code scanned on the home tab, for the order page. */
    qrCodeResult: ScanOrderQr
  }
}
