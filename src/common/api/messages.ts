import type { ListPage } from '../reply'
import { mall, mall2 } from './endpoint'

/** What the mall tells one user, such as that his payment has come in. */
export interface NoticeRecord {
  id: string
  title: string
  /** HTML. */
  infos: string
  iconAddress: string
  /** 1 once he has read it. */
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
  ),
}
