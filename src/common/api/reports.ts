import { portal } from './endpoint'

/** Reports of what people say and do in live rooms. */
export const reportsApi = {
  listReportTypes: portal<{ reportCode: string; reportName: string }[] | null>('/portal/report/user/type'),
  reportRoomUser: portal<unknown, object>('/portal/report/room/user'),
}
