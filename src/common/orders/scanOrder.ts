/** What a shop's code orders: its id, and specifications with their numbers. */
export interface ScanOrderQr {
  shopId: number | string
  pData: { p: number | string; n: number }[]
}

declare module '../stored' {
  interface Stored {
    /** The code scanned on the home tab, for the order page. */
    qrCodeResult: ScanOrderQr
  }
}

/** Reads the text of a shop's code; nothing when it is none, or orders no whole pieces. */
export function readScanOrder(text: string) {
  try {
    const order = JSON.parse(text.split('data=')[1] ?? '') as ScanOrderQr
    return order.pData.length && order.pData.every(({ n }) => Number.isInteger(n) && n > 0)
      ? order
      : undefined
  } catch {
    return undefined
  }
}
