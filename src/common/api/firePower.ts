import type { ListPage, PagingByNo } from '../reply'
import { portal } from './endpoint'

/** Money of a live account, whose id is `userId` here: what it earned, and the fire power for gifts. */
export const firePowerApi = {
  sumEarningsBalance: portal<{ earningsBalance: number | string } | null, { userId: string }>(
    '/portal/api/userAssets/sumEarningsBalance',
  ),
  getWalletBalance: portal<{ walletBalance: number } | null, { userId: string }>(
    '/portal/dreamer/pay/wallet/balance',
  ),
  pageInAndOut: portal<ListPage<unknown>, PagingByNo & { selectTime: string; type: number }>(
    '/portal/dreamer/pay/inAndOut/page',
  ),
}
