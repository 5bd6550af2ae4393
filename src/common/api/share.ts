import { json, post } from './endpoint'

/** Pictures of mini-program codes, for share posters. */
export const shareApi = {
  getXcxQRCode: post<string, { page: string; width: number; scene: string }>('/api/common/xcx/getXcxQRCode'),
  liveShareCode: post<string, { page: string; width: number; scene: string; envVersion: 'release' }>(
    '/api/live/liveShareCode',
    json,
  ),
}
