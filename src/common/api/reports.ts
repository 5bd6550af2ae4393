import { accountIdAs, withAccountId, portal, portalOnce } from './endpoint'

export interface ReportReason {
  id: string
  reportCode: string
  reportName: string
}

/** A report about a user in a live room. The signed-in user is the reporter. */
export interface RoomReport {
  beReportedAccountId: string
  beReportedAccountName: string
  beReportedAnchorId: string
  beReportedAnchorName: string
  beReportedRoomId: string
  beReportedRoomTitle: string
  reportAccountName: string
  /** The reported message. Sent by the report page only. */
  reportContent?: string
  reportDetail: string
  /** URLs, joined by commas. Sent by the sheet in a live room only. */
  reportImages?: string
  reportReasonCodes: string
  reportReasonCodesName: string
}

/** Reports about users in live rooms, and feedback about technical problems. */
export const reportsApi = {
  listReportTypes: portal<ReportReason[] | null>('/portal/report/user/type'),
  reportRoomUser: portal<unknown, RoomReport>('/portal/report/room/user', accountIdAs('reportAccountId')),
  addFeedback: portalOnce<
    unknown,
    {
      accountName: string
      accountPhone: string
      content: string
      type: string
      imageList: string[]
      source: 'app'
    }
  >('/portal/feedback/addFeedback', withAccountId),
}
