import type { Yuan } from '../api/goods'
import type { DateValue } from '../dates'
import { decimalMath } from '../decimal'
import type { ApiResponse, ListPage } from '../reply'
import { recordsSince } from './searchRecords'
import type { OnceRequest } from './sendOnce'

interface AmountRequest<Input, Row> extends Pick<OnceRequest<Input>, 'kind' | 'send'> {
  /** Names the request after its amount, such as "提现". */
  name: string
  /** In yuan, like `amountsOf`. */
  amountOf: (input: Input) => Yuan
  /** The lists that can contain the result, each with the latest one first. */
  records: (sentAt: number) => ((page: number) => ApiResponse<ListPage<Row> | Row[] | null>)[]
  timeOf: (row: Row) => DateValue
  /** The record's amount. Several when it is not certain whether a fee is included. */
  amountsOf: (row: Row) => (Yuan | undefined)[]
  /** Whether the request was refused or cancelled afterwards, so that the money is back. */
  isVoid?: (row: Row) => boolean
}

/**
 * A request whose result appears in a list with its amount, such as a withdrawal:
 *
 *     const withdrawal = useSubmitOnce({ money: '' }, amountRequest({ kind: 'withdrawal', name: '提现', … }), onDone)
 */
export const amountRequest = <Input, Row>({
  kind,
  send,
  name,
  amountOf,
  records,
  timeOf,
  amountsOf,
  isVoid = () => false,
}: AmountRequest<Input, Row>): OnceRequest<Input, unknown, Yuan> => ({
  kind,
  send,
  trace: amountOf,
  async find({ since, searchFrom, trace }) {
    const lists = await Promise.all(records(since).map((load) => recordsSince(searchFrom, load, timeOf)))
    const results = lists
      .flat()
      .filter((row) =>
        amountsOf(row).some((amount) => amount !== undefined && decimalMath.compare(amount, trace) === 0),
      )
    if (!results.length) return undefined
    return { data: undefined, state: results.every(isVoid) ? 'closed' : undefined }
  },
  nameOf: (amount) => `¥${amount}的${name}`,
})
