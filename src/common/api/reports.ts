import { accountIdAs, withAccountId, portal, portalOnce } from './endpoint'

export interface ReportReason {
  id: string
  reportCode: string
  reportName: string
}

/** Somebody reported, in whose room, and why. The reporter is the user. */
export interface RoomReport {
  beReportedAccountId: string
  beReportedAccountName: string
  beReportedAnchorId: string
  beReportedAnchorName: string
  beReportedRoomId: string
  beReportedRoomTitle: string
  reportAccountName: string
  /** What he has said. */
  reportContent?: string
  reportDetail: string
  /** Addresses, joined by commas. */
  reportImages?: string
  reportReasonCodes: string
  reportReasonCodesName: string
}

/** Reports of what people say and do in live rooms, and of what does not work there. */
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
