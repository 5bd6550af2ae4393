import { getStored, setStored } from '@/common/stored'

declare module '@/common/stored' {
  interface Stored {
    /** App Store receipts that no server has accepted yet, by order number. */
    receipts: Record<string, string>
  }
}

/** Submits an App Store receipt to the server that sold the goods. Resolves to whether the server has accepted it. */
export type SendReceipt = (ordernum: string, receipt: string) => Promise<boolean>

const readReceipts = () => getStored('receipts') || {}

/**
 * Keeps a receipt on the phone until the server has accepted it: the App Store has charged the buyer, and the server
 * does not know yet.
 */
export const storeReceipt = (ordernum: string, receipt: string) =>
  setStored('receipts', { ...readReceipts(), [ordernum]: receipt })

/** Whether the order has a stored receipt, which means that it is paid. */
export const isReceiptStored = (ordernum: string) => ordernum in readReceipts()

/**
 * Submits the stored receipt of an order. Resolves to true when there was one and the server has accepted it. Areas
 * that sell through the App Store submit all remaining receipts when they open:
 *
 *     onLoad(() => submitStoredReceipts(sendReceipt))
 */
export async function submitStoredReceipt(send: SendReceipt, ordernum: string) {
  const receipt = readReceipts()[ordernum]
  if (!receipt || !(await send(ordernum, receipt))) return false
  const left = Object.entries(readReceipts()).filter(([number]) => number !== ordernum)
  setStored('receipts', Object.fromEntries(left))
  return true
}

export async function submitStoredReceipts(send: SendReceipt) {
  for (const ordernum of Object.keys(readReceipts())) await submitStoredReceipt(send, ordernum)
}
