import { bindApi } from '@/common/api/endpoint'
import { walletApi, type WalletRecord, type WalletType } from '@/common/api/wallet'
import type { Services } from '@/common/services'

const walletPage = '/pages_shop/myShop/utilities/integral/index'

/** Failed, without enough money, and refused. */
const voidStates = [2, 3, 102]

/** How withdrawals are found in the records of a shop's wallets. */
const inRecords = {
  timeOf: ({ createTime }: WalletRecord) => createTime,
  amountsOf: ({ balance, totalAmount }: WalletRecord) => [balance, totalAmount],
  // The lists also contain transfers between accounts.
  isOwn: ({ types }: WalletRecord) => types !== 11,
  isVoid: ({ payStatus }: WalletRecord) => voidStates.includes(payStatus ?? NaN),
}

/** Loads a wallet's balance. */
export function queryBalance(services: Services, type: WalletType) {
  const { queryPointWallet, queryWallet } = bindApi(walletApi, services)
  return type === 'SCORECARD' ? queryPointWallet() : queryWallet({ type })
}

/** Withdrawals of money. Those of counter sales have a list of their own. */
export const moneyWithdrawals = (services: Services) => ({
  ...inRecords,
  kind: 'shop withdrawal',
  recordsPage: walletPage,
  records: () =>
    (['ORDINARY', 'GENET'] as const).map((type) => (pageNo: number) => {
      const { listWithdrawals } = bindApi(walletApi, services)
      return listWithdrawals({ pageNo, pageSize: 10, type, applyStateDate: '', applyEndDate: '' })
    }),
})

/** Withdrawals of the mall's payment for vouchers. */
export const voucherWithdrawals = (services: Services) => ({
  ...inRecords,
  kind: 'voucher withdrawal',
  recordsPage: `${walletPage}?walletType=SCORECARD`,
  records: () => [
    (pageNo: number) => {
      const { listPointWithdrawals } = bindApi(walletApi, services)
      return listPointWithdrawals({ pageNo, pageSize: 10, applyStartDate: '', applyEndDate: '' })
    },
  ],
})
