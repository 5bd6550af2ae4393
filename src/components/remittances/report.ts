/** What somebody tells of money that he has transferred. */
export type Report = {
  /** Addresses of pictures, joined by ",". */
  voucher: string
  time: string
  /** Who has paid. */
  name: string
  amount: string
}

/** The account to which the money goes. */
export interface Payee {
  name?: string
  number?: string
  bank?: string
  bankNo?: string
}

export const newReport: Report = { voucher: '', time: '', name: '', amount: '' }
