import { readDate, type DateValue } from '../dates'
import { readPage } from '../listPages'
import { resultOf, type ApiResponse, type Failure, type ListPage } from '../reply'

/** The server's records cannot be read, so that the outcome of a request remains unknown. */
export class SearchFailure extends Error {
  override name = 'SearchFailure'
  constructor(readonly failure: Failure) {
    super(failure.message)
  }
}

/** Returns the data of a response, or throws `SearchFailure`. */
export async function readRecords<Data>(request: ApiResponse<Data>) {
  const { reply, failure } = await resultOf(request)
  if (!reply) throw new SearchFailure(failure)
  return reply.data
}

/** Whether something was recorded at a time or later. */
export const isSince = (start: number, recordedAt: DateValue) =>
  (readDate(recordedAt)?.getTime() ?? 0) >= start

const maxPages = 10

/**
 * Reads the records that a list has gained since a time. Lists start with the latest record.
 *
 *     recordsSince(time, (pageNo) => api.listWithdrawals({ pageNo, pageSize: 20 }), (row) => row.createTime)
 */
export async function recordsSince<Row>(
  start: number,
  load: (page: number) => ApiResponse<ListPage<Row> | Row[] | null>,
  timeOf: (row: Row) => DateValue,
) {
  const found: Row[] = []
  for (let page = 1; page <= maxPages; page++) {
    const { rows, hasMore } = readPage(await readRecords(load(page)))
    const recent = rows.filter((row) => isSince(start, timeOf(row)))
    found.push(...recent)
    if (!recent.length || hasMore(page, found.length) === false) break
  }
  return found
}
