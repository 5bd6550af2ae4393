import { hideLoading, modal, newIdempotencyKey, showLoading, toast, wait } from '@/kit'
import { formatDate } from '../dates'
import { isLoginExpired, responseOf, withRefusal, type ApiEnvelope, type Refusal } from '../reply'
import { serverNow } from '../serverClock'
import { SearchFailure } from './searchRecords'
import {
  forgetRequest,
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
  /**
   * Requests whose results are in the same records share a kind. Before one is sent, the result of an earlier one without
   * a response is looked up.
   */
  kind: string
  send: (input: Input, idempotencyKey: string) => Promise<ApiEnvelope<Data> | undefined>
  /** What makes two inputs the same request. Default: all of the input. */
  identity?: (input: Input) => unknown
  /** What the result can be recognised by. It is stored on the phone, so it must not contain personal data. */
  trace: (input: Input) => Trace
  /**
   * Searches the server's records for the result. Throws `SearchFailure` when they cannot be read. Missing for requests
   * that take nothing by themselves and appear in no records: they are simply sent again.
   */
  find?: (request: UnconfirmedRequest<Trace>) => Promise<FoundResult<Data> | undefined>
  /** Names the request in questions to the user, such as "¥100的提现申请". Like `find`, it may only use the trace. */
  nameOf: (trace: Trace) => string
  /** Opens the list with the result. */
  showRecords?: () => unknown
}

export interface FoundResult<Data = unknown> {
  data: Data
  /**
   * `unpaid`: an order that still has to be paid. `closed`: it was cancelled or refused since, so that nothing was taken.
   * Default: done.
   */
  state?: 'unpaid' | 'closed'
  /** The record may also be the result of another request. */
  isUncertain?: boolean
}

export type Outcome<Data> =
  /** `isFound`: carried out by an earlier request, whose response was lost. */
  | { state: 'done'; data: Data; message: string; isFound: boolean }
  | { state: 'refused'; reply: Refusal }
  /** There is no response. The user has been told. */
  | { state: 'unknown' }
  /** An earlier request has succeeded, and the user does not want another one. */
  | { state: 'unwanted' }

/**
 * What the page does with a result. `shownLater`: it will show the result, for example once the buyer has paid.
 * `notShown`: the user has left the page. Default: the user has seen it.
 */
export type ResultDisplay = 'shownLater' | 'notShown' | void

/** What to do after an earlier request of the same kind without a known outcome. */
type NextStep<Data> =
  /** `isRepeated`: the earlier request may not have arrived, and is sent again with its idempotency key. */
  | { step: 'send'; isRepeated: boolean }
  /** The earlier request has succeeded, and counts for this one. */
  | { step: 'show'; found: FoundResult<Data> }
  | { step: 'stop'; state: 'unknown' | 'unwanted' }

/** In ms. Within this time, the same request is a retry. Later, the user may want another one. */
const retryPeriod = 120_000
/** In ms. How long the user waits for a result that may still appear. */
const patience = 15_000
/** In ms. How long a single look at the records may take on a slow network. */
const searchLimit = 30_000

/**
 * Sends a request that must be carried out once. When its response is lost, the request is remembered, also after the
 * phone has ended the app. Before the same or another request of its kind is sent, the server's records show what has
 * happened:
 *
 * - The result is there: it is returned, and nothing is sent. When the user may want another one by now, they decide.
 * - There is no result: the request is sent again, with the same idempotency key.
 * - The records cannot be read, or the server may still be working on the request: nothing is sent, unless the user
 *   insists.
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

  let repeated: UnconfirmedRequest | undefined
  for (const earlier of unconfirmedOf<Trace>(kind)) {
    const decision = await decideAfter(request, earlier, next)
    if (decision.step === 'stop') return { state: decision.state }
    if (decision.step === 'show')
      return finish(earlier, decision.found.data, '上次提交已成功，没有重复提交', true)
    if (decision.isRepeated) repeated = earlier
  }

  const sent = repeated ? { ...repeated, settledAt: next.settledAt } : next
  saveRequest(sent)
  const isOffline = !navigator.onLine
  const reply = await responseOf(withRefusal(request.send(input, sent.idempotencyKey)))
  if (reply?.success) return finish(sent, reply.data, reply.message, false)
  saveFailure(sent, repeated, reply, isOffline)
  return reply ? { state: 'refused', reply } : { state: 'unknown' }
}

/**
 * Whether a refusal may hide a success: some servers answer like this when they fail after carrying out a request. A
 * refusal with a reason, such as a wrong password, is certain.
 */
const isUnexplained = ({ message }: Refusal) =>
  !message || /系统|服务器|异常|繁忙|超时|网络|重复|频繁|稍后|失败|error|exception/i.test(message)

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
  // This failure says nothing about the first attempt, which the server may still be working on.
  const isFirstPending = repeated !== undefined && repeated.settledAt > now
  if (reply && !isFirstPending && !isUnexplained(reply)) return forgetRequest(sent)
  return saveRequest({
    ...sent,
    // The server may have used up the key, unless it has only requested a new sign-in.
    idempotencyKey: reply && !isLoginExpired(reply.code) ? newIdempotencyKey() : sent.idempotencyKey,
    // Some servers refuse a request after carrying it out, and some phones wrongly report that they are offline.
    settledAt: isFirstPending ? repeated.settledAt : now + listDelay,
    hasFailed: !isFirstPending,
  })
}

async function decideAfter<Input, Data, Trace>(
  request: OnceRequest<Input, Data, Trace>,
  earlier: UnconfirmedRequest<Trace>,
  next: UnconfirmedRequest<Trace>,
): Promise<NextStep<Data>> {
  const isSame = earlier.fingerprint === next.fingerprint
  const sendNew = { step: 'send', isRepeated: false } as const
  // The last order is placed, and the buyer still sees it. Other goods are a new order.
  if (earlier.done && !isSame) return sendNew

  const result = await lookUpResult(request, earlier)
  if (result === 'unknown') return { step: 'stop', state: 'unknown' }
  if (result === 'sendAnyway') return { step: 'send', isRepeated: isSame }
  if (result === 'none' && isSame && !earlier.hasFailed && !earlier.done)
    return { step: 'send', isRepeated: true }
  if (result === 'none' || result.state === 'closed') {
    forgetRequest(earlier)
    return sendNew
  }

  const isRecent = !earlier.done && next.sentAt - earlier.sentAt < retryPeriod
  const isRetry = isSame && (result.state === 'unpaid' || isRecent)
  if (isRetry && !result.isUncertain) return { step: 'show', found: result }
  const answer = await askForAnother(request, earlier, result, next.trace)
  if (answer === 'no' && isSame && !result.isUncertain) return { step: 'show', found: result }
  // After a look at the records, the next tap asks again.
  if (answer !== 'records') {
    if (!result.isUncertain) noteSuccess(earlier, result.data)
    forgetRequest(earlier)
  }
  return answer === 'another' ? sendNew : { step: 'stop', state: 'unwanted' }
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
      const { title, content } = successText(request, earlier, found)
      await modal({ title, content: `${content}不用再提交。`, showCancel: false, confirmText: '我知道了' })
    } catch (error) {
      if (!(error instanceof SearchFailure)) throw error
    }
}

const timeText = (time: number) => formatDate(time, 'MM月dd日 hh:mm')

/**
 * Looks up the result of an earlier request. `none`: it was not carried out. `sendAnyway`: the outcome is unknown, but
 * the user wants to send another request. `unknown`: the user will try again later.
 */
async function lookUpResult<Input, Data, Trace>(
  { find, nameOf }: OnceRequest<Input, Data, Trace>,
  earlier: UnconfirmedRequest<Trace>,
): Promise<FoundResult<Data> | 'none' | 'sendAnyway' | 'unknown'> {
  if (!find) return 'none'
  showLoading('正在查询上次提交的结果...')
  let problem = '服务器可能还在处理'
  try {
    const end = Date.now() + patience
    while (Date.now() < end) {
      const found = await Promise.race([find(earlier), wait(searchLimit).then(() => 'late' as const)])
      if (found === 'late') break
      if (found || serverNow() >= earlier.settledAt) return found ?? 'none'
      await wait(Math.min(2000, Math.max(earlier.settledAt - serverNow(), 100)))
    }
  } catch (error) {
    if (!(error instanceof SearchFailure)) throw error
    problem = error.failure.message
    if (error.failure.reason === 'signedOut') return 'unknown'
    if (!problem) {
      void toast('暂时查不到上次提交的结果，请检查网络后重试')
      return 'unknown'
    }
  } finally {
    hideLoading()
  }
  const sendsAnyway = await modal({
    title: '暂时查不到结果',
    content: `${problem}。${timeText(earlier.sentAt)}的${nameOf(earlier.trace)}可能已经成功，现在再提交可能会重复。`,
    cancelText: '稍后再试',
    confirmText: '仍要提交',
    isRisky: true,
  })
  return sendsAnyway ? 'sendAnyway' : 'unknown'
}

/** Tells the user that an earlier request has succeeded, and asks whether they want another one. */
async function askForAnother<Input, Data, Trace>(
  request: OnceRequest<Input, Data, Trace>,
  earlier: UnconfirmedRequest<Trace>,
  found: FoundResult<Data>,
  next: Trace,
): Promise<'another' | 'no' | 'records'> {
  const { title, content } = successText(request, earlier, found)
  const isUnpaid = found.state === 'unpaid'
  const showRecords = isUnpaid ? request.showRecords : undefined
  const question = isUnpaid ? '要继续购买现在的商品吗？' : `要再提交${request.nameOf(next)}吗？`
  const isConfirmed = await modal({
    title,
    content: `${content}\n${question}`,
    cancelText: showRecords ? '查看订单' : '不用了',
    confirmText: isUnpaid ? '继续购买' : '再提交',
  })
  if (isConfirmed) return 'another'
  if (!showRecords) return 'no'
  void showRecords()
  return 'records'
}

function successText<Input, Data, Trace>(
  { nameOf }: OnceRequest<Input, Data, Trace>,
  { sentAt, trace }: UnconfirmedRequest<Trace>,
  { state, isUncertain }: FoundResult<Data>,
) {
  const request = `${timeText(sentAt)}的${nameOf(trace)}`
  if (isUncertain)
    return { title: '可能已经提交过', content: `${request}没有收到结果。记录中有一笔可能是这次提交的。` }
  if (state === 'unpaid') return { title: '还有一笔订单没有付款', content: `${request}还没有付款。` }
  return { title: '上次的提交已成功', content: `${request}已提交成功。` }
}
