import { getStored, setStored } from '@/common/stored'

declare module '@/common/stored' {
  interface Stored {
    /** Receipts of the App Store that no server has taken yet, by the number of what was paid with them. */
    receipts: Record<string, string>
  }
}

/** Gives a receipt to the server that sold something; answers whether it has taken it. */
export type TakeReceipt = (ordernum: string, receipt: string) => Promise<boolean>

const kept = () => getStored('receipts') || {}

/** The App Store has the money, and the server does not know: the phone keeps the receipt until it does. */
export const keepReceipt = (ordernum: string, receipt: string) =>
  setStored('receipts', { ...kept(), [ordernum]: receipt })

/** What has such a receipt has been paid. */
export const isReceiptKept = (ordernum: string) => ordernum in kept()

/**
 * Hands in a receipt that was kept; answers whether there was one, and the server has it now. An area that sells
 * through the App Store hands in all that are left as it opens:
 *
 *   onLoad(() => handInReceipts(takeReceipt))
 */
export async function handInReceipt(take: TakeReceipt, ordernum: string) {
  const receipt = kept()[ordernum]
  if (!receipt || !(await take(ordernum, receipt))) return false
  const left = Object.entries(kept()).filter(([number]) => number !== ordernum)
  setStored('receipts', Object.fromEntries(left))
  return true
}

export async function handInReceipts(take: TakeReceipt) {
  for (const ordernum of Object.keys(kept())) await handInReceipt(take, ordernum)
}
