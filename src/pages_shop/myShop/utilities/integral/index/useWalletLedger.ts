import { walletApi, type WalletRecord, type WalletType } from '@/common/api/wallet'
import { useApi } from '@/common/api/endpoint'
import { momentsOf } from '@/components/ledger/days'
import { useLedger, type LedgerPage } from '@/components/ledger/useLedger'

export const walletTabs = ['提取货款申请记录', '入账记录', '出账记录']

/** Whether a tab lists the wallet's log. The other tabs list withdrawals. */
export const isLogTab = (type: WalletType, tab: number) => tab === 1 || (tab === 2 && type === 'SCORECARD')

/** Withdrawal requests, income and expenses of a wallet. */
export function useWalletLedger(type: WalletType) {
  const api = useApi(walletApi)

  function ofPoints({ tab, days, ...page }: LedgerPage) {
    const [startDate, endDate] = momentsOf(days, ' ')
    if (tab === 0)
      return api.listPointWithdrawals({ ...page, applyStartDate: startDate, applyEndDate: endDate })
    return api.pagePointWalletLog({ ...page, type: tab === 1 ? 1 : 2, startDate, endDate })
  }
  function ofMoney({ tab, days, ...page }: LedgerPage) {
    const [from, to] = momentsOf(days, 'T')
    if (tab === 0) return api.listWithdrawals({ ...page, type, applyStateDate: from, applyEndDate: to })
    if (tab === 1)
      return api.listWalletLog({ ...page, walletType: type, type: 1, stateDate: from, endDate: to })
    const dates = { toTheAccountStateDate: from, toTheAccountEndDate: to }
    return api.listWithdrawals({ ...page, type, status: 1, ...dates })
  }
  return useLedger<WalletRecord>(type === 'SCORECARD' ? ofPoints : ofMoney)
}
