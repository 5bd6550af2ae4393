/*
 * Delivers the mall's general notices, which are the same for all users apart from the read mark
 * kept for each of them. The three routes fetch the first notice, page through the list and mark
 * one as read; reading a list marks nothing.
 */
import type { UserNotice } from '../../src/common/api/notices'
import { openPaths } from '../../src/common/api/openPaths'
import { timeText } from '../dates'
import { picture } from '../pictures'
import { codePoints } from '../records/catalogue/emoji'
import type { MallNotice } from '../records/catalogue/notices'
import { form, mall, mall2, ok, refuse, rowsPage, signedIn, type Call } from '../servers'

/**
 * Takes the request first and returns a function for map(), since isRead depends on who is signed
 * in.
 */
const notice =
  (c: Call) =>
  (each: MallNotice): UserNotice => ({
    id: each.id,
    iconAddress: picture.sign(codePoints(each.sign)),
    title: each.title,
    simpleInfo: each.summary,
    isRead: c.var.world.notices.isRead(c.var.user.userId, each) ? 1 : 0,
    ctime: timeText(each.at).slice(0, 16),
    infos: each.text,
  })

// Slicing before mapping means notice() is never called without a record: with no notices the
// result is simply undefined.
mall.post('/api/noticeInfo/getNewUserNotice', signedIn, (c) =>
  ok(c, c.var.world.notices.all.slice(0, 1).map(notice(c))[0]),
)

mall2.post('/api/noticeInfo/getNoticeList', signedIn, (c) => {
  // The page number is called pageNo here, unlike the pageNum of the order messages.
  const { pageNo, pageSize } = form(c)
  return ok(c, rowsPage(c.var.world.notices.all.map(notice(c)), pageNo, pageSize))
})

mall.post(openPaths.content.readNotice, signedIn, (c) => {
  const { notices } = c.var.world
  // Only notices that exist can be marked, so unknown ids are refused and leave no trace.
  const found = notices.all.find(({ id }) => id === form(c).noticeId)
  if (!found) return refuse(c, '消息不存在')
  notices.read(c.var.user.userId, found)
  return ok(c)
})
