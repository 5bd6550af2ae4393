import type { ListPage, PagingByNo } from '../reply'
import { accountIdAs, portal, portalOnce } from './endpoint'

/** 0 income of a room, 1 pending withdrawal, 2 completed withdrawal. */
export interface IncomeEntry {
  type: 0 | 1 | 2
  amount: number | string
  beginTime: string
  roomNo?: string
}

/** A gift, listed as the anchor's income. */
export interface RoomGift {
  giftIco: string
  giftName: string
  /** The anchor's share, in percent. */
  ownerEarningPart: number
  /** Fire power per yuan. */
  withdrawProportion: number
  actualGiftReceived: number | string
  createdTime: string
}

export interface LiveWithdrawal {
  applyAmount: number | string
  createdTime: string
  /** 1 pending, 2 paid out. Servers have other values too, named only by `statusName`. */
  status: number
  statusName: string
}

/** Lists need the account id in both fields. */
const withAccountIds = accountIdAs('userId', 'accountId')

/** An anchor's earnings. Amounts are in yuan, months are "2026-05". */
export const liveIncomeApi = {
  sumEarningsBalance: portal<{ earningsBalance: number | string } | null>(
    '/portal/api/userAssets/sumEarningsBalance',
    accountIdAs('userId'),
  ),
  pageIncome: portal<ListPage<IncomeEntry>, PagingByNo & { beginTime: string }>(
    '/portal/api/userAssets/getToUserIdEarningsBalance',
    withAccountIds,
  ),
  sumMonth: portal<
    { withdrawEarningsBalance: number | string; rewardEarningsBalance: number | string } | null,
    { beginTime: string }
  >('/portal/api/userAssets/sumRewAndWitEarningsBalance', accountIdAs('userId')),
  getRoomIncome: portal<
    { amount: number | string; beginTime: string; endTime: string; liveDuration: string } | null,
    { roomNo: string }
  >('/portal/api/userAssets/getToRoomNoEarningsBalance'),
  pageRoomGifts: portal<ListPage<RoomGift>, PagingByNo & { roomNo: string }>(
    '/portal/api/userAssets/detailsOfASingleLiveBroadcast',
    withAccountIds,
  ),

  pageWithdrawals: portal<ListPage<LiveWithdrawal>, PagingByNo & { createTimeStr: string }>(
    '/portal/withdraw/app/record',
    withAccountIds,
  ),
  /** `applyAmount` is in fen. */
  applyForWithdrawal: portalOnce<unknown, { walletId: ''; applyAmount: number; payPassword: string }>(
    '/portal/withdraw/application',
    { userFields: ({ accountId, accountName }) => ({ accountId, accountName }) },
  ),
}
