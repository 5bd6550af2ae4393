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
  /** Lists the results of such requests, latest first. */
  records: (page: number, sentAt: number) => ApiResponse<ListPage<Row> | Row[] | null>
  timeOf: (row: Row) => DateValue
  /** The record's amount. Several when it is not certain whether a fee is included. */
  amountsOf: (row: Row) => (Yuan | undefined)[]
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
}: AmountRequest<Input, Row>): OnceRequest<Input, unknown, Yuan> => ({
  kind,
  send,
  trace: amountOf,
  async find({ since, trace }) {
    const rows = await recordsSince(since, (page) => records(page, since), timeOf)
    const isResult = rows.some((row) =>
      amountsOf(row).some((amount) => amount !== undefined && decimalMath.compare(amount, trace) === 0),
    )
    return isResult ? { data: undefined } : undefined
  },
  nameOf: (amount) => `¥${amount}的${name}`,
})
