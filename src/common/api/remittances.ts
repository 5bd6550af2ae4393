import type { Encrypted } from '../cipher'
import type { ListPage, PagingByNo } from '../reply'
import { json, mall, post, postOnce } from './endpoint'
import type { Yuan } from './goods'

/** The account to which a store transfers what it pays a supplier. */
export interface ReceivingAccount {
  accountName?: string
  accountNo?: string
  accountBank?: string
  /** By which banks know the branch. */
  bankNo?: string
}

/** What a store says of money that it has transferred; the office compares it with the mall's bank. */
export interface NewRemittance {
  platformType: 3
  remittanceAccount: { time: string; name: string; amount: string }
  remittanceProceedsAccount: { amount: string; userId: string; phone: string }
  /** Addresses of pictures, joined by ",". */
  voucher: string
  supplierId: string
}

export interface Remittance {
  id: string
  /** 0 and 3 in review, 1 refused, 2 accepted, 7 void. */
  status: number
  /** Why it was refused. */
  reason?: string
  uploadTime?: string
  rechargeTime?: string
  supplierId?: string
  shopName?: string
  bankSerialNumber?: string
  payerName?: string
  amount?: Yuan
  voucher?: string
}

/** One from before suppliers had accounts of their own. */
export interface FormerRemittance {
  id: string
  /** 0 in review, 1 accepted, 4 refused. */
  status: number
  remark?: string
  uploadTime?: string
  rechargeTime?: string
  remittanceNo?: string
  certify?: string
}

type OfStatus = PagingByNo & { status: number }

export const remittancesApi = {
  querySupplierAccount: mall<Encrypted<ReceivingAccount> | null, { shopId: string }>(
    '/api/mobile/pay/bank/supplier',
    {
      ...json,
      timeout: 60_000,
    },
  ),
  remit: postOnce<null, NewRemittance>('/api/supplier/remittance/recharge', json),
  listRemittances: post<ListPage<Remittance>, OfStatus & { userId: string; platformType: 3 }>(
    '/api/common/remittance/listPage',
    json,
  ),
  listFormerRemittances: post<ListPage<FormerRemittance>, OfStatus>('/api/OmryPaymentRecharge/page', json),
}
