import type { PagingByNo } from '../reply'
import type { PaperState } from '../reviews'
import { json, post } from './endpoint'

/** A shop asks a supplier to become his franchise store, or signs their agreement afterwards. */
export interface FranchiseApplication {
  shopId: string
  /** The signature: the picture itself, and its address. */
  signImageBase64: string
  signPicUrl: string
  supplierId: string
  /** Addresses of pictures, joined by commas. */
  supplementInfo: string
  remark: string
}

export interface FranchiseAgreement {
  id: string
  supplierId: string
  supplierName: string
  /** HTML. */
  franchiseAgreementOnline: string
  reviewStatus: PaperState
  rejectReason?: string | null
  supplementInfo?: string | null
  remark?: string | null
}

/** What the mall wants to know before a shop is a factory, or all that a franchise store can be. */
export interface CompanyPapers {
  /** There once it has been sent in. */
  id?: string
  shopName?: string
  shopId?: string
  /** The legal representative. */
  realName?: string
  idCardNumber?: string
  phone?: string
  idCardFrontImageUrl?: string
  idCardBackImageUrl?: string
  idCardHandImageUrl?: string
  businessImageUrl?: string
  /** Pictures of the door and the rooms, joined by commas. */
  companyUrl?: string
  /** The bank's licence of the account. */
  accountLicenseImage?: string
  accountName?: string
  accountNumber?: string
  bankName?: string
  branchName?: string
  slogan?: string
  /** A factory's poster with its code. */
  storeQrCodeUrl?: string
  /** 3 is approved too. */
  status?: PaperState | 3
  statusReason?: string | null
}

const change = { ...json, write: true, loading: true }

/** A shop's applications to become a franchise store or a factory. */
export const franchiseApi = {
  listFranchisers: post<{ id: string; name: string }[] | null, PagingByNo>(
    '/api/mobile/query/supplier/list',
    json,
  ),
  /** The text that everybody signs; "XXX" stands for the supplier. */
  getStandardAgreement: post<{ content: string } | null>('/api/mobile/query/agreement', json),
  getFranchiseAgreement: post<FranchiseAgreement | null, { shopId: string }>(
    '/api/franchise/agreements/get',
    json,
  ),
  applyFranchise: post<null, FranchiseApplication>('/api/mobile/franchise/apply', change),
  /** Corrects a refused application. */
  editFranchise: post<null, FranchiseApplication & { id: string }>('/api/mobile/franchise/edit', change),
  /** Signs the agreement afterwards. */
  resignFranchiseAgreements: post<null, FranchiseApplication>('/api/franchise/agreements/resign', change),

  getFranchiseData: post<CompanyPapers | null, { shopId: string }>('/api/mobile/franchise-data/get', json),
  submitFranchiseData: post<null, CompanyPapers>('/api/mobile/franchise-data/submit', change),
  updateFranchiseData: post<null, CompanyPapers>('/api/mobile/franchise-data/update', change),
  getFactoryReview: post<CompanyPapers | null, { shopId: string }>('/api/mobile/factory-review/get', json),
  saveFactoryReview: post<null, CompanyPapers>('/api/mobile/factory-review/save', change),
  updateFactoryReview: post<null, CompanyPapers>('/api/mobile/factory-review/update', change),
  /** Banks whose name holds the text. */
  listBankCorporate: post<{ accountBank: string }[] | null, { bankAlias?: string }>(
    '/api/mobile/bank-corporate/list',
    json,
  ),
}
