/*
 * Lets live accounts follow each other and lists both directions. The routes are registered in
 * loops from small tables, and all of them read or change the world's `liveAccounts`. Follow
 * states depend on direction, so the order of the two accounts passed to `followState` matters
 * throughout.
 */
import type { Follow } from '../../src/common/api/follows'
import { timeText } from '../dates'
import { id, optional, unused } from '../accepts'
import type { LiveAccount } from '../records/liveAccounts'
import { type Call, form, liveAccountOf, liveSignedIn, ownAccount, ok, portal, recordsPage } from '../servers'

/** Follows and fans of live accounts. */

const changes = { followUser: 'follow', unFollowUser: 'unfollow', unFollowFans: 'unfollow' } as const
// Both unfollow routes end the caller's follow of the other account; they differ in the side from
// which the resulting state is told.
for (const [name, change] of Object.entries(changes)) {
  const fields = unused({ videoId: optional(id) })
  portal.post(`/portal/short/AccountInfo/${name}`, liveSignedIn, ownAccount('accountId'), fields, (c) => {
    const { liveAccounts } = c.var.world
    const [me, other] = [liveAccountOf(c), liveAccounts.byId(form(c).followAccountId)]
    // An unknown account or the caller's own gives -1 as a successful answer, and nothing changes.
    if (!other || other === me) return ok(c, -1)
    liveAccounts[change](me, other)
    // In a list of fans, 0 marks a fan whom the account does not follow back.
    return ok(
      c,
      name === 'unFollowFans' ? liveAccounts.followState(other, me) : liveAccounts.followState(me, other),
    )
  })
}

portal.post('/portal/short/AccountInfo/isFollowStatus', liveSignedIn, ownAccount('accountId'), (c) => {
  const { liveAccounts } = c.var.world
  const other = liveAccounts.byId(form(c).followAccountId)
  return ok(c, other ? liveAccounts.followState(liveAccountOf(c), other) : -1)
})

type Listed = { account: LiveAccount; at: number }[]

/**
 * The keys become part of the paths, as in getFansCount and getFollowList, and `Fans` and `Follow`
 * are compared again below.
 */
const lists: Record<string, (c: Call, owner: LiveAccount) => Listed> = {
  Follow: (c, owner) => c.var.world.liveAccounts.followedBy(owner),
  Fans: (c, owner) => c.var.world.liveAccounts.fansOf(owner),
}
for (const [name, list] of Object.entries(lists)) {
  portal.post(`/portal/short/AccountInfo/get${name}Count`, liveSignedIn, (c) => {
    const owner = c.var.world.liveAccounts.byId(form(c).id)
    // An unknown owner counts as having no entries, and the lists below treat it the same way.
    return ok(c, owner ? list(c, owner).length : 0)
  })
  // Two paths lead to the same list.
  for (const folder of ['short/AccountInfo', 'accountInfo']) {
    portal.post(`/portal/${folder}/get${name}List`, liveSignedIn, (c) => {
      const { accountId, pageNo, pageSize } = form(c)
      const { liveAccounts } = c.var.world
      const owner = liveAccounts.byId(accountId)
      // In a list of fans the state is told from the fan's side: 2 if the owner follows back, 0 if
      // not. In a list of followed accounts it is told from the owner's side. Without an owner
      // there are no rows, so the assertions on `owner` are not reached. The default page size
      // below is at least 1, even for an empty list.
      const rows = (owner ? list(c, owner) : []).map(({ account, at }): Follow => ({
        accountId: account.id,
        accountName: account.name,
        accountAvatar: account.avatar,
        updateTime: timeText(at),
        isValid:
          name === 'Fans'
            ? liveAccounts.followState(account, owner!)
            : liveAccounts.followState(owner!, account),
      }))
      // Followed accounts are returned as a whole here, and without their number.
      if (folder === 'accountInfo' && name === 'Follow') return ok(c, { records: rows })
      // Without a page size, all rows are returned.
      return ok(c, recordsPage(rows, pageNo, pageSize ?? Math.max(1, rows.length)))
    })
  }
}
