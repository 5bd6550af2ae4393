import { json, mall, mall2, msgFirst, post } from './endpoint'
import { openPaths } from './openPaths'

interface Code {
  /** The page that the code opens, without a leading slash. */
  page: string
  width: number | string
  /** The page's query. */
  scene: string
}

/** QR and mini-program codes for share posters. */
export const shareApi = {
  /**
   * How to share. Posters: 1 shows a QR code of the mall's website, any other value a mini-program code. Invitations: 1
   * and 3 share a link, 2 a card.
   */
  getShareChoice: mall2<number | string, { activityKeyword: 'shareChoice' }>(
    openPaths.content.getShareChoice,
  ),
  /**
   * Posters for goods and shops. `shareScene` 1 replaces a query that is too long for a code with a short key.
   */
  getShareCode: mall2<string, Code & { shareScene?: 1 }>(openPaths.content.getShareCode),
  /** Posters for becoming a franchise store. */
  getXcxQRCode: post<string, Code>('/api/common/xcx/getXcxQRCode', msgFirst),
  /** Posters for inviting friends. */
  createXcxQRCode: mall<{ pic: string }[], Code & { userId: string }>('/api/xcx/createXcxQRCode'),
  liveShareCode: post<string, Code & { envVersion: 'release' }>('/api/live/liveShareCode', json),
}
