import type { PagingByNo } from '../reply'
import type { ReviewState } from '../reviews'
import { json, post, withLoading } from './endpoint'

/** A shop's application to become a supplier's franchise store, or its later signature of the agreement. */
export interface FranchiseApplication {
  shopId: string
  /** The signature as a Base64 picture, and its URL after the upload. */
  signImageBase64: string
  signPicUrl: string
  supplierId: string
  /** Picture URLs, joined by commas. */
  supplementInfo: string
  remark: string
}

export interface FranchiseAgreement {
  id: string
  supplierId: string
  supplierName: string
  /** HTML. */
  franchiseAgreementOnline: string
  reviewStatus: ReviewState
  rejectReason?: string | null
  supplementInfo?: string | null
  remark?: string | null
}

/** Company documents, required before a shop can become a factory or use all functions of a franchise store. */
export interface CompanyDocuments {
  /** Set once submitted. */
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
  /** Pictures of the entrance and the premises, joined by commas. */
  companyUrl?: string
  /** The bank's account-opening licence. */
  accountLicenseImage?: string
  accountName?: string
  accountNumber?: string
  bankName?: string
  branchName?: string
  slogan?: string
  /** The factory's poster with its QR code. */
  storeQrCodeUrl?: string
  /** 3 also means approved. */
  status?: ReviewState | 3
  statusReason?: string | null
}

const change = { ...json, ...withLoading }

/** A shop's applications to become a franchise store or a factory. */
export const franchiseApi = {
  listFranchisers: post<{ id: string; name: string }[] | null, PagingByNo>(
    '/api/mobile/query/supplier/list',
    json,
  ),
  /** The standard agreement. "XXX" stands for the supplier's name. */
  getStandardAgreement: post<{ content: string } | null>('/api/mobile/query/agreement', json),
  getFranchiseAgreement: post<FranchiseAgreement | null, { shopId: string }>(
    '/api/franchise/agreements/get',
    json,
  ),
  applyFranchise: post<null, FranchiseApplication>('/api/mobile/franchise/apply', change),
  /** Corrects a refused application. */
  editFranchise: post<null, FranchiseApplication & { id: string }>('/api/mobile/franchise/edit', change),
  /** Signs the agreement after the application. */
  resignFranchiseAgreements: post<null, FranchiseApplication>('/api/franchise/agreements/resign', change),

  getFranchiseData: post<CompanyDocuments | null, { shopId: string }>('/api/mobile/franchise-data/get', json),
  submitFranchiseData: post<null, CompanyDocuments>('/api/mobile/franchise-data/submit', change),
  updateFranchiseData: post<null, CompanyDocuments>('/api/mobile/franchise-data/update', change),
  getFactoryReview: post<CompanyDocuments | null, { shopId: string }>('/api/mobile/factory-review/get', json),
  saveFactoryReview: post<null, CompanyDocuments>('/api/mobile/factory-review/save', change),
  updateFactoryReview: post<null, CompanyDocuments>('/api/mobile/factory-review/update', change),
  /** Banks whose name contains `bankAlias`. */
  listBankCorporate: post<{ accountBank: string }[] | null, { bankAlias?: string }>(
    '/api/mobile/bank-corporate/list',
    json,
  ),
}
