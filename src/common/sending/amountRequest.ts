import type { Yuan } from '../api/goods'
import type { DateValue } from '../dates'
import { decimalMath } from '../decimal'
import type { ApiResponse, ListPage } from '../reply'
import { latestResult, recentRecords } from './searchRecords'
import type { OnceRequest } from './sendOnce'

interface AmountRequest<Input, Row> extends Pick<OnceRequest<Input>, 'kind' | 'send'> {
  /** Names the request after its amount, such as "提现申请". */
  name: string
  /** In yuan, like `amountsOf`. */
  amountOf: (input: Input) => Yuan
  /** The lists that can contain the result. */
  records: (sentAt: number) => ((page: number) => ApiResponse<ListPage<Row> | Row[] | null>)[]
  timeOf: (row: Row) => DateValue
  /** The record's amount. Several when it is not certain whether a fee is included. */
  amountsOf: (row: Row) => (Yuan | undefined)[]
  /** Whether a record belongs to such a request. Needed for lists with other entries. */
  isOwn?: (row: Row) => boolean
  /** Whether the request was refused or cancelled afterwards, so that the money is back. */
  isVoid?: (row: Row) => boolean
}

/**
 * A request whose result appears in a list with its amount, such as a withdrawal. A new record with another amount may
 * be its result too, for example after a fee: then the user decides.
 *
 *     const withdrawal = useSubmitOnce({ money: '' }, amountRequest({ kind: 'withdrawal', name: '提现申请', … }), onDone)
 */
export const amountRequest = <Input, Row>({
  kind,
  send,
  name,
  amountOf,
  records,
  timeOf,
  amountsOf,
  isOwn = () => true,
  isVoid = () => false,
}: AmountRequest<Input, Row>): OnceRequest<Input, unknown, Yuan> => ({
  kind,
  send,
  trace: amountOf,
  async find(request) {
    const lists = await Promise.all(
      records(request.sentAt).map((load) => recentRecords(request, load, timeOf)),
    )
    const rows = lists.flat().filter(isOwn)
    const hasAmount = (row: Row) =>
      amountsOf(row).some(
        (amount) => amount !== undefined && decimalMath.compare(amount, request.trace) === 0,
      )
    const result = latestResult(request, rows.filter(hasAmount), { timeOf })
    if (result) {
      const state = isVoid(result.row) ? 'closed' : undefined
      return { data: undefined, state, isUncertain: result.isUncertain }
    }
    const other = latestResult(request, rows, { timeOf, anyTrace: true })
    return other && !other.isUncertain ? { data: undefined, isUncertain: true } : undefined
  },
  nameOf: (amount) => `¥${amount}的${name}`,
})
