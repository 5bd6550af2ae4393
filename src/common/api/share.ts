import { json, mall, mall2, post } from './endpoint'

interface Code {
  /** The page that the code opens, without a leading slash. */
  page: string
  width: number | string
  /** Its query. */
  scene: string
}

/** Pictures of mini-program codes, for share posters. */
export const shareApi = {
  /**
   * Posters carry a QR code of the mall's web site for 1, a mini-program code for anything else. Invitations are links
   * for 1 and 3, cards for 2.
   */
  getShareChoice: mall2<number | string, { activityKeyword: 'shareChoice' }>('/api/common/activity/setting'),
  /** A `shareScene` of 1 puts a key in place of a query that is too long for a code. */
  getXcxQRCode: post<string, Code & { shareScene?: 1 }>('/api/common/xcx/getXcxQRCode'),
  /** Posters with which the user invites his friends. */
  createXcxQRCode: mall<{ pic: string }[], Code & { userId: string }>('/api/xcx/createXcxQRCode'),
  liveShareCode: post<string, Code & { envVersion: 'release' }>('/api/live/liveShareCode', json),
}
