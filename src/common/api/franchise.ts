import { json, post } from './endpoint'

export interface FranchiseApplication {
  shopId: string
  signImageBase64: string
  signPicUrl: string
  supplierId: string
  supplementInfo: unknown
  remark: string
}

/** A shop's applications to become a franchise store or a factory. */
export const franchiseApi = {
  applyFranchise: post<null, FranchiseApplication>('/api/mobile/franchise/apply', json),
  /** Corrects a refused application. */
  editFranchise: post<null, FranchiseApplication & { id: string }>('/api/mobile/franchise/edit', json),
  /** Signs the agreement afterwards. */
  resignFranchiseAgreements: post<null, FranchiseApplication>('/api/franchise/agreements/resign', json),
  submitFranchiseData: post<null, object>('/api/mobile/franchise-data/submit', json),
  updateFranchiseData: post<null, object>('/api/mobile/franchise-data/update', json),
  saveFactoryReview: post<null, object>('/api/mobile/factory-review/save', json),
  updateFactoryReview: post<null, object>('/api/mobile/factory-review/update', json),
  listBankCorporate: post<{ accountBank: string }[] | null, { bankAlias?: string }>(
    '/api/mobile/bank-corporate/list',
    json,
  ),
}
