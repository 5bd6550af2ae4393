/*
 * Offers the reasons for reporting a user in a live room and stores the reports that pass the
 * checks. The reported account must exist and differ from the reporter.
 */
import type { ReportReason, RoomReport } from '../../src/common/api/reports'
import { recordsOf } from '../records/recordsOf'
import { form, liveAccountOf, liveSignedIn, ownAccount, ok, portal, refuse } from '../servers'

/** Reports about users in live rooms. */

const reasons = [
  '低俗色情',
  '虚假宣传',
  '售卖假货',
  '辱骂攻击',
  '涉政敏感',
  '诱导私下交易',
  '未成年人不当内容',
  '其他',
]

/**
 * Kept per world, in order of arrival.
 */
const reportsOf = recordsOf(() => [] as (Partial<RoomReport> & { by: string })[])

portal.post('/portal/report/user/type', liveSignedIn, (c) =>
  ok(
    c,
    reasons.map((reportName, index): ReportReason => ({
      id: String(index + 1),
      reportCode: `R${index + 1}`,
      reportName,
    })),
  ),
)

portal.post('/portal/report/room/user', liveSignedIn, ownAccount('reportAccountId'), (c) => {
  const report = form<RoomReport>(c)
  const by = liveAccountOf(c).id
  if (!c.var.world.liveAccounts.byId(report.beReportedAccountId)) return refuse(c, '被举报的用户不存在')
  if (report.beReportedAccountId === by) return refuse(c, '不能举报自己')
  // The signed-in account is written last, so a field of the same name in the form cannot replace
  // it.
  reportsOf(c.var.world).push({ ...report, by })
  return ok(c)
})
