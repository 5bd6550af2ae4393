/** The data that the user reports for a bank transfer. */
export type RemittanceReport = {
  /** Picture addresses, joined by ",". */
  voucher: string
  time: string
  /** Name of the payer. */
  name: string
  amount: string
}

/** The account that receives the money. */
export interface Payee {
  name?: string
  number?: string
  bank?: string
  bankNo?: string
}

export const emptyReport: RemittanceReport = { voucher: '', time: '', name: '', amount: '' }
