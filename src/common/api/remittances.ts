import type { Encrypted } from '../cipher'
import type { ListPage, PagingByNo } from '../reply'
import { json, mall, post, postOnce } from './endpoint'
import type { Yuan } from './goods'

/** The account for a store's bank transfers to a supplier. */
export interface ReceivingAccount {
  accountName?: string
  accountNo?: string
  accountBank?: string
  /** The bank code of the branch. */
  bankNo?: string
}

/** A bank transfer reported by a store. The mall's staff checks it against the bank account. */
export interface NewRemittance {
  platformType: 3
  remittanceAccount: { time: string; name: string; amount: string }
  remittanceProceedsAccount: { amount: string; userId: string; phone: string }
  /** Picture URLs, joined by commas. */
  voucher: string
  supplierId: string
}

export interface Remittance {
  id: string
  /** 0 and 3 in review, 1 refused, 2 accepted, 7 void. */
  status: number
  /** Reason for a refusal. */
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

/** A transfer from before suppliers had their own accounts. */
export interface LegacyRemittance {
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
  listLegacyRemittances: post<ListPage<LegacyRemittance>, OfStatus>('/api/OmryPaymentRecharge/page', json),
}
