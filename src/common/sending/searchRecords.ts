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

/** In ms. Records have whole seconds, and the app follows the servers' clock only roughly. */
const inaccuracy = 5_000

/** Whether a record is as new as a request that was sent at a time. */
export const isSince = (sentAt: number, recordedAt: DateValue) =>
  (readDate(recordedAt)?.getTime() ?? 0) >= sentAt - inaccuracy

const maxPages = 10

/**
 * Reads the records that a list has gained since a request was sent. Lists start with the latest record.
 *
 *     recordsSince(since, (pageNo) => api.listWithdrawals({ pageNo, pageSize: 20 }), (row) => row.createTime)
 */
export async function recordsSince<Row>(
  sentAt: number,
  load: (page: number) => ApiResponse<ListPage<Row> | Row[] | null>,
  timeOf: (row: Row) => DateValue,
) {
  const found: Row[] = []
  for (let page = 1; page <= maxPages; page++) {
    const { rows, hasMore } = readPage(await readRecords(load(page)))
    const recent = rows.filter((row) => isSince(sentAt, timeOf(row)))
    found.push(...recent)
    if (!recent.length || hasMore(page, found.length) === false) break
  }
  return found
}
