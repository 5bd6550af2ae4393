import type { Page } from '@/kit'
import type { ApiEnvelope, Refusal } from '../reply'

/** A request that takes money, vouchers, points or stock, so that it must not be carried out twice. */
export interface OnceRequest<Input, Data = unknown, Trace = unknown> {
  /** Requests whose results are in the same records share a kind. */
  kind: string
  send: (input: Input, idempotencyKey: string) => Promise<ApiEnvelope<Data> | undefined>
  /** What makes two inputs the same request. Default: all of the input. */
  identity?: (input: Input) => unknown
  /** What the result can be recognised by. It is stored on the phone, so it must not contain personal data. */
  trace: (input: Input) => Trace
  /**
   * What the request is about, such as the goods of an order. A request with the same subject repeats the earlier one,
   * whatever else has changed, so that its result is looked up first. Default: all requests of a kind have the same.
   */
  subject?: (trace: Trace) => unknown
  /**
   * Searches the server's records for the result. Throws `SearchFailure` when they cannot be read. Missing for requests
   * that take nothing by themselves and appear in no records: they are simply sent again.
   */
  find?: (request: SentRequest<Trace>) => Promise<FoundResult<Data> | undefined>
  /** Names the request in questions to the user, such as "¥100的提现申请". Like `find`, it may only use the trace. */
  nameOf: (trace: Trace) => string
  /** Address of the page that lists the results. */
  recordsPage?: string
  /** The page that sends the request. It asks the user's questions. */
  page?: Page
}

/** A request that was sent, and what is known of its outcome. */
export interface SentRequest<Trace = unknown> {
  id: string
  /** Another user may have signed in before the response arrives. */
  userId: string
  kind: string
  /** A new one after a refusal, since the server may have used it up. */
  idempotencyKey: string
  /** Identifies the input without revealing it. */
  fingerprint: string
  /** What the result can be recognised by in the server's records, and what questions to the user mention. */
  trace: Trace
  /** Whether the server's records show the result. */
  isRecorded: boolean
  /** When the request was first sent, by the servers' clock and by the phone's. */
  sentAt: number
  phoneTime: number
  /** From this time on, the server's records show the result, if there is one. */
  settledAt: number
  /**
   * What the user knows of the outcome:
   *
   * - `unknown`: nothing, since there was no response.
   * - `failed`: the server has refused the request without a reason, or the phone was offline. Nearly always nothing
   *   has happened, so the user is not told that the outcome is unknown.
   * - `shownLater`: the page has the result, for example an order that the buyer has not paid yet.
   * - `seen`: the request has succeeded.
   */
  outcome: 'unknown' | 'failed' | 'shownLater' | 'seen'
  /** The server's record of the result, once the app knows of it. It belongs to no other request. */
  record?: KnownRecord
  /** How many attempts may have reached the server. There can be as many records. */
  attempts: number
  /** Numbers of the orders that the user has seen since. One of them can be the result. */
  seenOrders?: string[]
}

export interface Period {
  from: number
  to: number
}

/** A record and the period in which it was created, by the servers' clock. */
export interface KnownRecord extends Period {
  /** The number of a placed order. */
  ordernum?: string
}

export interface FoundResult<Data = unknown> {
  data: Data
  /**
   * `unpaid`: an order that still has to be paid. `closed`: it was cancelled or refused since, so that nothing was
   * taken. Default: done.
   */
  state?: 'unpaid' | 'closed'
  /** The record may also be the result of another request. The user decides, and reads when it was created. */
  isUncertain?: boolean
  recordedAt?: number
  /** Names the record, such as "¥99.35的提现申请", when it differs from the request. */
  recordName?: string
  /** The recipient, read from the record: the trace contains no personal data. */
  receiver?: string
  /** Says what has changed, for results that appear in no record. */
  change?: string
}

export interface SentResult<Data> {
  data: Data
  message: string
  /** Carried out by an earlier request, whose response was lost. */
  isFound: boolean
}

export type Outcome<Data> =
  | ({ state: 'done' } & SentResult<Data>)
  | { state: 'refused'; reply: Refusal }
  /** There is no response. The user has been told. */
  | { state: 'unknown' }
  /** An earlier request has succeeded, or may have, and the user does not want another one. */
  | { state: 'unwanted' }

/**
 * What the page does with a result. `shownLater`: it will show the result, for example once the buyer has paid.
 * `notShown`: the user has left the page. Default: the user has seen it.
 */
export type ResultDisplay = 'shownLater' | 'notShown' | void
