import type { PagingByNo } from '../reply'
import { json, post } from './endpoint'

/** Goods and shops that a user has collected. */
export const collectionsApi = {
  listUserCollect: post<unknown[], PagingByNo & { name: string }>('/api/mobile/user-collect/list', json),
  cancelUserCollect: post<null, { id: string; type: number | string }>(
    '/api/mobile/user-collect/cancel',
    json,
  ),
}
