import type { PagingByNo } from '../reply'
import { json, post } from './endpoint'

export const walletApi = {
  /** Points that came in (`type` 1) or went out (2). */
  pagePointWalletLog: post<unknown[], PagingByNo & { type: 1 | 2; startDate: string; endDate: string }>(
    '/api/mobile/point-wallet-log/page',
    json,
  ),
}
