import type { Yuan } from '../api/goods'
import type { DateValue } from '../dates'
import { decimalMath } from '../decimal'
import type { ApiResponse, ListPage } from '../reply'
import { resultAmong } from './resultAmong'
import { recentRecords } from './searchRecords'
import type { FoundResult, OnceRequest, SentRequest } from './types'

interface AmountRequest<Input, Row> extends Pick<OnceRequest<Input>, 'kind' | 'send' | 'recordsPage'> {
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
  /**
   * Whether the request was refused or cancelled afterwards, so that the money is back. Undefined for states whose
   * meaning the app does not know: then the user decides.
   */
  isVoid?: (row: Row) => boolean | undefined
}

/**
 * A request whose result appears in a list with its amount, such as a withdrawal. A new record with another amount may
 * be its result too, for example after a fee: then the user decides.
 *
 *     const withdrawal = useSubmitOnce({ money: '' }, amountRequest({ kind: 'withdrawal', name: '提现申请', … }), onDone)
 */
export function amountRequest<Input, Row>({
  kind,
  send,
  recordsPage,
  name,
  amountOf,
  records,
  timeOf,
  amountsOf,
  isOwn = () => true,
  isVoid = () => false,
}: AmountRequest<Input, Row>): OnceRequest<Input, unknown, Yuan> {
  const nameOf = (amount: Yuan) => `¥${amount}的${name}`

  async function find(request: SentRequest<Yuan>): Promise<FoundResult | undefined> {
    const lists = await Promise.all(
      records(request.sentAt).map((load) => recentRecords(request, load, timeOf)),
    )
    const rows = lists.flat().filter(isOwn)
    /** The record's amount that is nearest to the request's. */
    function amountIn(row: Row) {
      const distance = (amount: Yuan) => Math.abs(Number(decimalMath.subtract(amount, request.trace)))
      const amounts = amountsOf(row).filter((amount) => amount !== undefined)
      return amounts.sort((a, b) => distance(a) - distance(b))[0] ?? 0
    }
    const hasAmount = (row: Row) => decimalMath.compare(amountIn(row), request.trace) === 0

    const result = resultAmong(request, rows.filter(hasAmount), { timeOf })
    if (result) {
      const { row, isUncertain, recordedAt } = result
      const isClosed = isVoid(row)
      return {
        data: undefined,
        state: isClosed ? 'closed' : undefined,
        isUncertain: isUncertain || isClosed === undefined,
        recordedAt,
      }
    }
    const other = resultAmong(request, rows, { timeOf, anyTrace: true })
    if (!other) return undefined
    const { row, recordedAt } = other
    return { data: undefined, isUncertain: true, recordedAt, recordName: nameOf(amountIn(row)) }
  }

  return { kind, send, recordsPage, trace: amountOf, find, nameOf }
}
