import type { ListPage, PagingByNo } from '../reply'
import { mall, mall2, quiet } from './endpoint'
import { openPaths } from './openPaths'

/** A notice from the mall to its users. */
export interface UserNotice {
  id: string
  iconAddress: string
  title: string
  simpleInfo: string
  isRead: 0 | 1
  /** "2026-05-20 16:16" */
  ctime: string
  /** The full text, as HTML. */
  infos: string
}

export const noticesApi = {
  /** The latest notice. */
  getNewUserNotice: mall<UserNotice | null>('/api/noticeInfo/getNewUserNotice'),
  listNotices: mall2<ListPage<UserNotice>, PagingByNo>('/api/noticeInfo/getNoticeList'),
  readNotice: mall<null, { noticeId: string }>(openPaths.content.readNotice),
  /** Like `readNotice`, for a notice closed without opening its page. Failures are not shown. */
  dismissNotice: mall<null, { noticeId: string }>(openPaths.content.readNotice, quiet),
}
