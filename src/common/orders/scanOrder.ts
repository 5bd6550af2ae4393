/** Content of a shop's order code: the shop's id, and specifications with quantities. */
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

/** Reads a shop's order code. Returns undefined for other texts and for invalid quantities. */
export function readScanOrder(text: string) {
  try {
    const order = JSON.parse(text.split('data=')[1] ?? '') as ScanOrderQr
    // Printed codes may contain the quantities as texts.
    const pData = order.pData.map(({ p, n }) => ({ p, n: Number(n) }))
    return pData.length && pData.every(({ n }) => Number.isInteger(n) && n > 0)
      ? { ...order, pData }
      : undefined
  } catch {
    return undefined
  }
}
