import { useApi } from '@/common/api/endpoint'
import { voucherLists, type VoucherAccount, type VoucherEntry, type VoucherList } from '@/common/api/vouchers'
import type { ApiEnvelope, ListPage } from '@/common/reply'
import { currentUser } from '@/common/signIn/user'
import { momentsOf, today } from '@/components/ledger/days'
import { useLedger } from '@/components/ledger/useLedger'

/** Indexed by the `type` parameter of the page. */
export const voucherKinds = [
  { title: '提货券(促销)', lists: 'promotion', balance: 'tobruAvailableBalance', logType: 1 },
  { title: '提货券(Lunvar)', lists: 'lunvar', balance: 'pirnAvailableBalance', logType: 0 },
] as const

/** A balance with one shop, or vouchers received or spent. */
export type VoucherRecord =
  ({ is: 'account' } & VoucherAccount) | ({ is: 'received' | 'spent' } & VoucherEntry)

/** Without selected days, lists today's records. */
export function useVoucherLedger({ lists }: (typeof voucherKinds)[number]) {
  const api = useApi(voucherLists[lists])
  return useLedger<VoucherRecord>(
    async ({ tab, days, ...page }) => {
      const requestParams = { ...page, phone: currentUser()?.phone ?? '' }
      const [from, to] = momentsOf(days ?? today(), 'T')
      const dates = { beginTime: from, endTime: to }
      if (tab === 0) return read('account', await api.listAccounts({ ...requestParams, ...dates }))
      if (tab === 2) return read('spent', await api.listSpent({ ...requestParams, ...dates }))
      return read(
        'received',
        await api.listReceived({ ...requestParams, arrivalBeginTime: from, arrivalEndTime: to }),
      )
    },
    { pageSize: 100 },
  )
}

/** A response without `page` contains the whole list. */
function read<Row extends object, Is extends VoucherRecord['is']>(
  is: Is,
  reply: ApiEnvelope<VoucherList<Row>>,
): ApiEnvelope<ListPage<Row & { is: Is }>> {
  if (!reply.success) return reply
  const { page, records, balanceDetailVo } = reply.data ?? {}
  const list = (page ? page.records : (records ?? balanceDetailVo)) ?? []
  const rows = list.map((row) => ({ ...row, is }))
  return { ...reply, data: page ? { list: rows, total: page.total } : { list: rows, hasNextPage: false } }
}
