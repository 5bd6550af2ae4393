import { mall2 } from './endpoint'

export interface Agreement {
  agrId: number
  title: string
  /** HTML. */
  content: string
}

export const agreementApi = {
  getAgreement: mall2<Agreement | null, { agrId: number }>('/api/common/agreement/getById'),
}
