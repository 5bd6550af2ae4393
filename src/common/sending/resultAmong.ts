import { readDate, type DateValue } from '../dates'
import { canBeResult, inaccuracy, maxInaccuracy, periodOf } from './recordTimes'
import { othersThan, sendingPeriod } from './sentRequests'
import type { Period, SentRequest } from './types'

export interface RecordReader<Row> {
  timeOf: (row: Row) => DateValue
  /** The number of an order, by which the app knows the orders that it has placed. */
  ordernumOf?: (row: Row) => string
  /** The records are of all requests of the kind, not only of those with the same trace. */
  anyTrace?: boolean
}

interface TimedRow<Row> extends Period {
  row: Row
  isUncertain?: boolean
}

const distance = (a: Period, b: Period) => Math.max(a.from - b.to, b.from - a.to, 0)

/** Returns the row nearest in time to a period. */
const nearestTo = <Row>(period: Period, rows: TimedRow<Row>[]) =>
  rows.toSorted((a, b) => distance(a, period) - distance(b, period))[0]

/**
 * Leaves out the records of other requests, given the periods in which they were created. A later record belongs to
 * such a request only if the records' clock is fast: it stays, but is uncertain.
 */
function withoutOthers<Row>(rows: TimedRow<Row>[], periods: Period[]) {
  const left = new Set(rows)
  const assigned = new Set<TimedRow<Row>>()
  for (const period of periods) {
    const possible = rows.filter(
      (row) =>
        !assigned.has(row) &&
        row.to >= period.from - maxInaccuracy &&
        row.from <= period.to + maxInaccuracy / 2,
    )
    const nearest = nearestTo(period, possible)
    if (!nearest) continue
    assigned.add(nearest)
    if (nearest.from > period.to + inaccuracy) nearest.isUncertain = true
    else left.delete(nearest)
  }
  return [...left]
}

/**
 * Finds the record of a request: the nearest in time that belongs to no other one. It is uncertain when it seems to be
 * older than the request, or when requests with an unknown outcome may have created as many records as there are.
 */
export function resultAmong<Row>(
  request: SentRequest,
  rows: Row[],
  { timeOf, ordernumOf, anyTrace }: RecordReader<Row>,
) {
  const timedRows = rows.map((row): TimedRow<Row> => ({ row, ...periodOf(request, timeOf(row)) }))
  const isPossible = ({ row }: TimedRow<Row>) => canBeResult(request, timeOf(row))
  const others = othersThan(request)
  const trace = JSON.stringify(request.trace)
  const alike = others.filter((other) => anyTrace || JSON.stringify(other.trace) === trace)
  const known = alike.flatMap(({ record, attempts }) => (record && attempts === 1 ? record : []))
  const left = ordernumOf
    ? timedRows.filter(({ row }) =>
        others.every(({ record }) => record?.ordernum !== String(ordernumOf(row))),
      )
    : withoutOthers(timedRows, known)

  const sent = sendingPeriod(request)
  const free = left.filter(isPossible)
  // An older record may be left because the clocks differ. Then another request may have been given the wrong one.
  const isShifted = !free.length && left.length > 0 && !ordernumOf
  const result = nearestTo(sent, isShifted ? timedRows.filter(isPossible) : free)
  if (!result) return undefined
  const recordedAt = timeOf(result.row)
  const isCertain = ({ to, isUncertain }: TimedRow<Row>) => !isUncertain && to >= sent.to - inaccuracy
  const recordsOfOthers = alike
    .filter(({ record }) => !record || !known.includes(record))
    .filter((other) => canBeResult(other, recordedAt))
    .reduce((sum, { attempts }) => sum + attempts, 0)
  return {
    row: result.row,
    isUncertain: isShifted || !isCertain(result) || free.filter(isCertain).length <= recordsOfOthers,
    recordedAt: readDate(recordedAt)?.getTime(),
  }
}
