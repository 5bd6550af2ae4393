import { newIdempotencyKey } from '@/kit'
import {
  concernsUser,
  isLoginExpired,
  responseOf,
  withRefusal,
  type ApiEnvelope,
  type Refusal,
} from '../reply'
import { serverNow } from '../serverClock'
import { lookUpResult } from './lookUpResult'
import { askForAnother, reportSuccess } from './questions'
import { SearchFailure } from './searchRecords'
import {
  forgetRequest,
  isSeenOrder,
  listDelay,
  newRequest,
  noteSuccess,
  saveRequest,
  settlingTime,
  unconfirmedOf,
  type UnconfirmedRequest,
} from './unconfirmed'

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
  find?: (request: UnconfirmedRequest<Trace>) => Promise<FoundResult<Data> | undefined>
  /** Names the request in questions to the user, such as "¥100的提现申请". Like `find`, it may only use the trace. */
  nameOf: (trace: Trace) => string
  /** Address of the page that lists the results. */
  recordsPage?: string
}

export interface FoundResult<Data = unknown> {
  data: Data
  /**
   * `unpaid`: an order that still has to be paid. `closed`: it was cancelled or refused since, so that nothing was taken.
   * Default: done.
   */
  state?: 'unpaid' | 'closed'
  /** The record may also be the result of another request. The user decides, and reads when it was created. */
  isUncertain?: boolean
  recordedAt?: number
  /** Names the record, such as "¥99.35的提现申请", when it differs from the request. */
  recordName?: string
  /** Says what has changed, for results that appear in no record. */
  change?: string
}

export type Outcome<Data> =
  /** `isFound`: carried out by an earlier request, whose response was lost. */
  | { state: 'done'; data: Data; message: string; isFound: boolean }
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

/** In ms. Within this time, the same request is a retry. Later, the user may want another one. */
const retryPeriod = 120_000

/**
 * Sends a request that must be carried out once. When its response is lost, the request is remembered, also after the
 * phone has ended the app. Before it is repeated (`subject`), the server's records show what has happened:
 *
 * - The result is there: it is returned, and nothing is sent. When the user may want another one by now, they decide.
 * - There is no result: the request is sent again, with the same idempotency key.
 * - The records cannot be read, or the server may still be working on the request: the user decides.
 *
 * `onDone` shows the result, and returns whether the user has seen it (`ResultDisplay`). Until then, the next request
 * finds this one.
 */
export async function sendOnce<Input, Data, Trace>(
  request: OnceRequest<Input, Data, Trace>,
  input: Input,
  onDone: (result: { data: Data; message: string }) => ResultDisplay | Promise<ResultDisplay> = () => {},
): Promise<Outcome<Data>> {
  const { kind, identity = (all) => all, find } = request
  const next = newRequest(kind, identity(input), request.trace(input), Boolean(find))

  async function finish(finished: UnconfirmedRequest, data: Data, message: string, isFound: boolean) {
    // A repeated request has succeeded now, not when it was first sent.
    noteSuccess(isFound ? finished : { ...finished, sentAt: next.sentAt }, data)
    const display = await onDone({ data, message })
    if (display === 'shownLater')
      saveRequest({ ...finished, done: { data }, hasFailed: false, settledAt: serverNow() })
    else if (display !== 'notShown') forgetRequest(finished)
    return { state: 'done', data, message, isFound } as const
  }

  const earlier = earlierRequest(request, next)
  const step = earlier ? await stepAfter(request, earlier, next) : 'sendNew'
  if (step === 'unknown' || step === 'unwanted') return { state: step }
  if (earlier && typeof step === 'object')
    return finish(earlier, step.data, '上次提交已成功，没有重复提交', true)

  const repeated = step === 'repeat' ? earlier : undefined
  const sent = repeated ? { ...repeated, settledAt: next.settledAt } : next
  saveRequest(sent)
  const isOffline = !navigator.onLine
  const reply = await responseOf(withRefusal(request.send(input, sent.idempotencyKey)))
  if (reply?.success) return finish(sent, reply.data, reply.message, false)
  saveFailure(sent, repeated, reply, isOffline)
  return reply ? { state: 'refused', reply } : { state: 'unknown' }
}

/** Returns the request without a known outcome that the next one repeats. */
function earlierRequest<Input, Data, Trace>(
  { kind, subject = () => '' }: OnceRequest<Input, Data, Trace>,
  next: UnconfirmedRequest<Trace>,
) {
  const subjectOf = (trace: Trace) => JSON.stringify(subject(trace))
  return unconfirmedOf<Trace>(kind).findLast(
    ({ fingerprint, trace, done }) =>
      fingerprint === next.fingerprint ||
      // The buyer still sees a placed order. With another address or remark, the next one is a new order.
      (!done && subjectOf(trace) === subjectOf(next.trace)),
  )
}

/**
 * Decides what to do after an earlier request. `repeat`: it may not have arrived, and is sent again with its idempotency
 * key. A found result counts for the next request.
 */
async function stepAfter<Input, Data, Trace>(
  request: OnceRequest<Input, Data, Trace>,
  earlier: UnconfirmedRequest<Trace>,
  next: UnconfirmedRequest<Trace>,
): Promise<'sendNew' | 'repeat' | 'unknown' | 'unwanted' | FoundResult<Data>> {
  const isSame = earlier.fingerprint === next.fingerprint
  const found = await lookUpResult(request, earlier)
  if (found === 'unknown') return 'unknown'
  const mayArrive = found === 'sendAnyway' || (found === 'none' && !earlier.hasFailed && !earlier.done)
  if (isSame && mayArrive) return 'repeat'
  if (typeof found === 'string' || found.state === 'closed' || isSeenOrder(earlier, found.data)) {
    forgetRequest(earlier)
    return 'sendNew'
  }

  const isRecent = !earlier.done && next.sentAt - earlier.sentAt < retryPeriod
  if (isSame && !found.isUncertain && (found.state === 'unpaid' || isRecent)) return found
  const wantsAnother = await askForAnother(request, earlier, found, next.trace)
  if (!found.isUncertain) noteSuccess(earlier, found.data)
  // As long as the result is uncertain, the next tap asks again.
  if (wantsAnother || !found.isUncertain) forgetRequest(earlier)
  return wantsAnother ? 'sendNew' : 'unwanted'
}

/** Words of refusals that give no reason, such as "操作失败，请稍后再试". */
const emptyWords =
  /系统|服务器?|网络|请求|操作|提交|处理|未知|内部|异常|错误|出错|繁忙|开小差|超时|失败|当前|暂时?|无法|不可用|稍[后候]|[再重]试|[请您的了后]|[\s\p{P}\d]/gu

/**
 * Whether a refusal may hide a success: some servers answer like this when they fail after carrying out a request. A
 * refusal with a reason is certain.
 */
const isUnexplained = ({ message }: Refusal) =>
  /error|exception|time-?d? ?-?out|unavailable|繁忙|超时(?!取消)|处理中/i.test(message) ||
  !message.replace(emptyWords, '')

/** Stores what the next attempt must know about a request that has not succeeded. */
function saveFailure(
  sent: UnconfirmedRequest,
  repeated: UnconfirmedRequest | undefined,
  reply: Refusal | undefined,
  isOffline: boolean,
) {
  // The app has stopped this attempt before sending it, so only an earlier one counts.
  if (reply?.code === '') return repeated ? saveRequest(repeated) : forgetRequest(sent)
  const now = serverNow()
  if (!reply && !isOffline) return saveRequest({ ...sent, settledAt: now + settlingTime, hasFailed: false })
  // "请勿重复提交" says that the first attempt has arrived. After an expired sign-in, the server has not looked for it.
  const isFirstOpen = repeated && reply && (reply.message.includes('重复') || concernsUser(reply.code))
  if (reply && !isUnexplained(reply) && !isFirstOpen) return forgetRequest(sent)
  return saveRequest({
    ...sent,
    // The server may have used up the key, unless it has only requested a new sign-in.
    idempotencyKey: reply && !isLoginExpired(reply.code) ? newIdempotencyKey() : sent.idempotencyKey,
    // Some servers refuse a request after carrying it out, and some phones wrongly report that they are offline.
    settledAt: Math.max(now + listDelay, repeated?.settledAt ?? 0),
    // Nearly always nothing has happened, unless the server may still be working on the first attempt.
    hasFailed: !repeated || repeated.settledAt <= now,
  })
}

/** Requests without a response. Refused requests and placed orders are left out: the user knows about them. */
export const unansweredRequests = <Trace>(kind: string) =>
  unconfirmedOf<Trace>(kind).filter(({ hasFailed, done }) => !hasFailed && !done)

/**
 * Tells the user when an earlier request without a response has succeeded, before they enter the same again. Does
 * nothing while its outcome remains unknown.
 */
export async function reportEarlierSuccess<Input, Data, Trace>(request: OnceRequest<Input, Data, Trace>) {
  if (!request.find) return
  for (const earlier of unansweredRequests<Trace>(request.kind))
    try {
      const found = await request.find(earlier)
      if (found?.isUncertain || (!found && serverNow() < earlier.settledAt)) continue
      forgetRequest(earlier)
      if (!found || found.state === 'closed') continue
      noteSuccess(earlier, found.data)
      await reportSuccess(request, earlier, found)
    } catch (error) {
      if (!(error instanceof SearchFailure)) throw error
    }
}
