import { readDate, type DateValue } from '../dates'
import { readPage } from '../listPages'
import { resultOf, type ApiResponse, type Failure, type ListPage } from '../reply'
import type { FoundResult } from './sendOnce'
import { otherSuccesses, sendingPeriod, type KnownSuccess, type UnconfirmedRequest } from './unconfirmed'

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
/** In ms. Some records have whole minutes, or times of another server with a slower clock. */
const maxInaccuracy = 120_000

/** In ms. A phone can hold a request back while it has no network. */
const maxDelay = 3_600_000

const earliestTime = (request: UnconfirmedRequest) => sendingPeriod(request)[0] - maxInaccuracy

/** In ms. A record whose time has no seconds, such as "2026-05-20 16:16", was created within that minute. */
const precisionOf = (value: DateValue) =>
  typeof value === 'string' && /[T ]\d{1,2}:\d{2}$/.test(value.trim()) ? 59_999 : 0

/**
 * First and last moment at which a record can have been created. A record without a readable time may have any: it counts
 * as uncertain.
 */
function periodOf(request: UnconfirmedRequest, value: DateValue) {
  const from = readDate(value)?.getTime() ?? earliestTime(request)
  return { from, to: from + precisionOf(value) }
}

/** Whether a record is too old to be the result of a request. Lists start with the latest record. */
export const isTooOld = (request: UnconfirmedRequest, recordedAt: DateValue) =>
  periodOf(request, recordedAt).to < earliestTime(request)

/** Whether a record can be the result of a request, judging by its time. */
const canBeResult = (request: UnconfirmedRequest, recordedAt: DateValue) =>
  !isTooOld(request, recordedAt) && periodOf(request, recordedAt).from <= request.settledAt + maxDelay

interface RecordReader<Row> {
  timeOf: (row: Row) => DateValue
  /** The number of an order, by which the app knows the orders that it has placed. */
  ordernumOf?: (row: Row) => string
  /** The records are of all requests of the kind, not only of those with the same trace. */
  anyTrace?: boolean
}

interface Timed<Row> {
  row: Row
  from: number
  to: number
  isUncertain?: boolean
}

/**
 * Leaves out the record nearest in time to each success. Used for records without an order number. A record from after
 * the success is its own only if the records' clock is fast: it stays, but is uncertain.
 */
function withoutNearest<Row>(records: Timed<Row>[], successes: KnownSuccess[]) {
  const left = [...records]
  for (const { sentAt, knownAt } of successes) {
    const distance = ({ from, to }: Timed<Row>) => Math.max(from - sentAt, sentAt - to, 0)
    const [nearest] = left
      .filter(({ from, to }) => to >= sentAt - maxInaccuracy && from <= knownAt + maxInaccuracy / 2)
      .sort((a, b) => distance(a) - distance(b))
    if (!nearest) continue
    if (nearest.from > knownAt + inaccuracy) nearest.isUncertain = true
    else left.splice(left.indexOf(nearest), 1)
  }
  return left
}

/**
 * Returns the latest record that is not the result of another request known to have succeeded. It is uncertain when it
 * seems to be older than the request.
 */
export function latestResult<Row>(
  request: UnconfirmedRequest,
  rows: Row[],
  { timeOf, ordernumOf, anyTrace }: RecordReader<Row>,
) {
  const records: Timed<Row>[] = rows
    .filter((row) => canBeResult(request, timeOf(row)))
    .map((row) => ({ row, ...periodOf(request, timeOf(row)) }))
  const successes = otherSuccesses(request)
  const trace = JSON.stringify(request.trace)
  const others = ordernumOf
    ? records.filter(({ row }) => !successes.some(({ ordernum }) => ordernum === String(ordernumOf(row))))
    : withoutNearest(
        records,
        successes.filter((success) => anyTrace || success.trace === trace),
      )
  const [result] = others.sort((a, b) => b.from - a.from)
  if (!result) return undefined
  const { row, to } = result
  const isOlder = to < sendingPeriod(request)[1] - inaccuracy
  return {
    row,
    isUncertain: isOlder || result.isUncertain === true,
    recordedAt: readDate(timeOf(row))?.getTime(),
  }
}

const maxPages = 10

type LoadPage<Row> = (page: number) => ApiResponse<ListPage<Row> | Row[] | null>

/** Reads the records of a list that are not older than a request. */
export async function recentRecords<Row>(
  request: UnconfirmedRequest,
  load: LoadPage<Row>,
  timeOf: (row: Row) => DateValue,
) {
  const found: Row[] = []
  let lastPage = ''
  for (let page = 1; page <= maxPages; page++) {
    const { rows, hasMore } = readPage(await readRecords(load(page)))
    // Past the end, some servers return their last page again.
    const text = JSON.stringify(rows)
    if (text === lastPage) break
    lastPage = text
    const recent = rows.filter((row) => !isTooOld(request, timeOf(row)))
    found.push(...recent)
    if (!recent.length || hasMore(page, found.length) === false) break
  }
  return found
}

/**
 * Finds the result of a request in a list. `toResult` returns its data, for requests whose response has some.
 *
 *     find: (sent) =>
 *       findRecord(sent, {
 *         load: (pageNo) => api.listPickUps({ pageNo, pageSize: 10 }),
 *         timeOf: (row) => row.createTime,
 *         matches: (row) => row.count === sent.trace.count,
 *       })
 */
export async function findRecord<Row, Data = null>(
  request: UnconfirmedRequest,
  {
    load,
    matches,
    toResult = () => ({ data: null as Data }),
    ...reader
  }: RecordReader<Row> & {
    load: LoadPage<Row>
    matches: (row: Row) => boolean
    toResult?: (row: Row) => Pick<FoundResult<Data>, 'data' | 'state'>
  },
): Promise<FoundResult<Data> | undefined> {
  const rows = await recentRecords(request, load, reader.timeOf)
  const found = latestResult(request, rows.filter(matches), reader)
  if (!found) return undefined
  const { row, ...match } = found
  return { ...toResult(row), ...match }
}
