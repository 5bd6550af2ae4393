/*
 * Serves the income pages of an anchor and takes withdrawal requests. Income and withdrawals are
 * entries of the same book, read through entriesOf for the signed-in account and optionally
 * narrowed to one month, then turned into rows or sums with amounts in yuan. Bills of a single
 * broadcast are instead calculated from the gifts kept in the room, and withBill admits only the
 * owner of an ended room. A withdrawal request passes the field checks and the repeat guard before
 * card, password and book decide on it.
 */
import type { IncomeEntry, LiveWithdrawal, RoomGift } from '../../src/common/api/liveIncome'
import { accepts, count, id, matches, oneOf, text } from '../accepts'
import { timeText } from '../dates'
import { yuan } from '../money'
import { balanceOf, isWithdrawal, type Entry, type Withdrawal, type WithdrawalState } from '../records/book'
import {
  type Call,
  form,
  liveAccountOf,
  liveSignedIn,
  ownAccount,
  ok,
  once,
  portal,
  recordsPage,
  refuse,
} from '../servers'
import { ownersOf } from './owners'
import type { Room } from './records'
import { roomsOf } from './roomsOf'
import { momentOf } from './views'
import { anchorShare, firePowerPerYuan, incomeOf } from './wallet'

/** Income of anchors, and withdrawals to their bank. */

/** 1 pending, 2 paid out, 3 failed or refused. */
const statusOf = ({ state, endedAt }: Withdrawal) => (!endedAt ? 1 : state === 1 ? 2 : 3)

/** Returns all income and withdrawals, or those of one month: "2026-05". */
function entriesOf(c: Call, month = '') {
  // The result of roomsOf is not used here, so the call matters only for its effect on the world,
  // and it has to come before the book is read.
  const { world } = c.var
  roomsOf(world)
  // A longer date is cut to its month: "2026-05-17" becomes "2026-05". Without a month the prefix
  // is empty, which every time matches.
  return world.book
    .of(liveAccountOf(c).id, 'liveIncome')
    .filter(({ at }) => timeText(at).startsWith(month.slice(0, 7)))
}
/** Failed withdrawals have been returned, so they do not count. */
const countsIn = (entry: Entry) => !isWithdrawal(entry) || statusOf(entry) < 3

// Passes no month and does not filter by countsIn, so balanceOf receives the whole history.
portal.post('/portal/api/userAssets/sumEarningsBalance', liveSignedIn, ownAccount('userId'), (c) =>
  ok(c, { earningsBalance: yuan(balanceOf(entriesOf(c)).available) }),
)

portal.post(
  '/portal/api/userAssets/getToUserIdEarningsBalance',
  liveSignedIn,
  ownAccount('accountId', 'userId'),
  (c) => {
    const { beginTime, pageNo, pageSize } = form(c)
    // countsIn has already removed status 3, which is why the cast to 1 | 2 holds.
    const rows = entriesOf(c, beginTime)
      .filter(countsIn)
      .map((entry): IncomeEntry => ({
        type: isWithdrawal(entry) ? (statusOf(entry) as 1 | 2) : 0,
        amount: yuan(Math.abs(entry.amount)),
        beginTime: timeText(entry.at),
        roomNo: entry.roomNo,
      }))
    return ok(c, recordsPage(rows, pageNo, pageSize))
  },
)

portal.post('/portal/api/userAssets/sumRewAndWitEarningsBalance', liveSignedIn, ownAccount('userId'), (c) => {
  // Uses the same month and filter as the list of entries, so that both sums agree with its rows.
  const entries = entriesOf(c, form(c).beginTime).filter(countsIn)
  // Withdrawals are negative in the book, hence the absolute values: -500 and -300 fen add up to
  // 800.
  const sum = (fits: (entry: Entry) => boolean) =>
    yuan(entries.filter(fits).reduce((total, { amount }) => total + Math.abs(amount), 0))
  return ok(c, {
    withdrawEarningsBalance: sum(isWithdrawal),
    rewardEarningsBalance: sum((entry) => !isWithdrawal(entry)),
  })
})

/** Handles a request about one of the anchor's own rooms that has ended. */
const withBill = (answer: (c: Call, room: Room) => Response) => (c: Call) => {
  const room = roomsOf(c.var.world).byNoWithDeleted(form(c).roomNo)
  // An unknown room, a room of someone else and one that has not ended all get the same refusal.
  return room?.owner === liveAccountOf(c) && room.endedAt ? answer(c, room) : refuse(c, '账单不存在')
}

portal.post(
  '/portal/api/userAssets/getToRoomNoEarningsBalance',
  liveSignedIn,
  withBill((c, { gifts, beganAt = 0, endedAt = 0 }) => {
    const seconds = Math.floor((endedAt - beganAt) / 1000)
    // The parts are rounded down and not padded: 3725 seconds give 1, 2 and 5, so "1:2:5".
    const liveDuration = [seconds / 3600, (seconds / 60) % 60, seconds % 60].map(Math.floor).join(':')
    return ok(c, {
      amount: yuan(incomeOf(gifts)),
      beginTime: momentOf(beganAt),
      endTime: momentOf(endedAt),
      liveDuration,
    })
  }),
)

portal.post(
  '/portal/api/userAssets/detailsOfASingleLiveBroadcast',
  liveSignedIn,
  ownAccount('accountId', 'userId'),
  withBill((c, { gifts }) => {
    const { pageNo, pageSize } = form(c)
    // toSorted returns a copy, so the gifts in the room keep their order.
    const rows = gifts
      .toSorted((one, other) => other.at - one.at)
      .map((given): RoomGift => ({
        giftIco: given.gift.icon,
        giftName: given.quantity > 1 ? `${given.gift.name}×${given.quantity}` : given.gift.name,
        ownerEarningPart: anchorShare * 100,
        withdrawProportion: firePowerPerYuan.android,
        actualGiftReceived: yuan(incomeOf([given])),
        createdTime: timeText(given.at),
      }))
    return ok(c, recordsPage(rows, pageNo, pageSize))
  }),
)

/**
 * Finer than statusOf, which turns every withdrawal without an end time into 1. The Record type
 * demands a name for each state.
 */
const stateNames: Record<WithdrawalState, string> = {
  [-1]: '审核中',
  0: '打款中',
  1: '已打款',
  2: '打款失败',
  3: '余额不足',
  102: '已驳回',
  106: '暂缓打款',
}

portal.post('/portal/withdraw/app/record', liveSignedIn, ownAccount('accountId', 'userId'), (c) => {
  const { createTimeStr, pageNo, pageSize } = form(c)
  // Failed withdrawals stay in this list, with status 3. The sign is flipped because the book
  // holds them as negative amounts, and a missing reason leaves no trailing colon.
  const rows = entriesOf(c, createTimeStr)
    .filter(isWithdrawal)
    .map((withdrawal): LiveWithdrawal => ({
      applyAmount: yuan(-withdrawal.amount),
      createdTime: momentOf(withdrawal.at),
      status: statusOf(withdrawal),
      statusName: [stateNames[withdrawal.state], withdrawal.reason].filter(Boolean).join('：'),
    }))
  return ok(c, recordsPage(rows, pageNo, pageSize))
})

interface WithdrawalRequest {
  walletId: ''
  accountId: string
  accountName: string
  /** In fen. */
  applyAmount: number
  /**
   * Any number of digits up to six passes the field check, so a password that is too short is
   * refused as a wrong password and not as a malformed field.
   */
  payPassword: string
}

const withdrawalFields = accepts<WithdrawalRequest>({
  walletId: oneOf(''),
  accountId: id,
  accountName: text,
  applyAmount: count,
  payPassword: matches(/^\d{0,6}$/),
})

// once comes before the handler, so a repeated request with the same key gets the first response
// and does not withdraw again.
portal.post(
  '/portal/withdraw/application',
  liveSignedIn,
  ownAccount('accountId'),
  withdrawalFields,
  once,
  (c) => {
    const { applyAmount = 0, payPassword } = form<WithdrawalRequest>(c)
    const { user, world } = c.var
    const { cards, passwords } = ownersOf(world)
    const owner = liveAccountOf(c).id
    // Checked before the password, so a request without a card never reaches the password check.
    if (!cards.has(user)) return refuse(c, '请先绑定银行卡')
    const wrong = passwords.complaint(user, (digits) => digits === payPassword)
    if (wrong) return refuse(c, wrong)
    roomsOf(world)
    const withdrawal = world.book.withdraw({ owner, wallet: 'liveIncome', amount: applyAmount })
    // The book returns a string when it refuses, and that string is the message for the user.
    return typeof withdrawal === 'string' ? refuse(c, withdrawal) : ok(c)
  },
)
