import { mall2 } from './endpoint'
import { openPaths } from './openPaths'

export interface Agreement {
  agrId: number
  title: string
  /** HTML. */
  content: string
}

export const agreementApi = {
  getAgreement: mall2<Agreement | null, { agrId: number }>(openPaths.content.getAgreement),
}
