import type { ListPage } from '../reply'
import { mall, mall2, quiet } from './endpoint'

/** A message from the mall to one user, such as a received payment. */
export interface NoticeRecord {
  id: string
  title: string
  /** HTML. */
  infos: string
  iconAddress: string
  /** 1 when read. */
  status: number
  cTime: string
}

export const messagesApi = {
  listMessages: mall2<
    ListPage<NoticeRecord>,
    { language: 'zh'; pageNum: number; pageSize: number; userId: string | undefined }
  >('/api/common/noticeInfo/selectNoticeDetail'),
  readMessage: mall<null, { noticeId: string; status: 1; userId: string | undefined }>(
    '/api/common/noticeInfo/updateNoticeStatus',
    quiet,
  ),
}
