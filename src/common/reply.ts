import { connection, type HttpReply } from '@/kit'
import { readPayload } from './payload'

interface EnvelopeFields {
  /** Some servers write it as a text. */
  code: number | string
  message: string
}
export interface Success<Data> extends EnvelopeFields {
  success: true
  data: Data
}
/** `message` tells the user why. */
export interface Refusal extends EnvelopeFields {
  success: false
  /** The server has sent no `success`. */
  byCode?: boolean
}
/** What every server answers. Its data can be read once `success` has been: a refusal has none. */
export type ApiEnvelope<Data = unknown> = Success<Data> | Refusal

/**
 * The one place that tells an answer from none. A server has answered when its reply says whether it agrees: by
 * `success`, or by its code where it sends no `success` or knows none (`successCodes` are the codes that agree). The error
 * of a gateway, an empty body or a hotel's sign-in page is no answer: nobody knows what has become of the request.
 */
export function readEnvelope<Data>({ statusCode, data: body }: HttpReply, successCodes?: readonly unknown[]) {
  if (!body || typeof body !== 'object') return undefined
  // Some replies have their text in `msg`, those about quick sales in `massage`.
  const { success: said, code, data = null, message, msg, massage, ...rest } = body as Record<string, unknown>
  const byCode = typeof said !== 'boolean'
  const success = successCodes ? successCodes.includes(code) : byCode ? String(code) === '200' : said
  const hasRefused = said === false || (code !== undefined && statusCode < 500)
  if (!success && !hasRefused) return undefined
  return {
    ...rest,
    code,
    success,
    ...(byCode && { byCode }),
    data: readPayload(data),
    message: String(message || msg || massage || ''),
  } as ApiEnvelope<Data>
}

export const loginExpired = 1011004
/** Codes that end the sign-in. */
const LoginExpiredCodes: unknown[] = [1011008, loginExpired, 1011006]
export const isLoginExpired = (code: unknown) => LoginExpiredCodes.includes(code)
/** Refusals that say nothing about the requested record: an ended sign-in, or a suspended account. */
export const concernsUser = (code: unknown) => isLoginExpired(Number(code)) || Number(code) === -101
/** Whether the mall has ended the sign-in. Such a code alone is a refusal like others there. */
export const endsSignIn = (reply: ApiEnvelope) =>
  !reply.success && !reply.byCode && isLoginExpired(reply.code)

/** Which page of a list is asked for; some servers call its number `pageNo`. */
export interface Paging {
  pageNum: number
  pageSize: number
}
export interface PagingByNo {
  pageNo: number
  pageSize: number
}

/** A page of a list, in the three shapes in which servers send it. */
export type ListPage<Row> =
  | { list: Row[]; pages?: number; hasNextPage?: boolean; isLastPage?: boolean; total?: number }
  | { records: Row[]; total?: number; size?: number; current?: number; pages?: number }
  | { rows: Row[]; totalPage?: number; total?: number }

/** A failure of which the user has been told already: who catches it only cleans up. */
export class ReportedError extends Error {
  override name = 'Told'
  constructor(
    message = '网络出错',
    /** The server's refusal, when it was one. */
    readonly reply?: ApiEnvelope,
  ) {
    super(message)
  }
}

/** The answer, or nothing when it failed and the user has been told. */
export const responseOf = <Answer>(asked: Promise<Answer>) =>
  asked.catch((error: unknown) => {
    if (!(error instanceof ReportedError)) throw error
    return undefined
  })

/** The answer, also when it is a refusal of which the user has been told: for who goes on by it. */
export const withRefusal = <Reply extends ApiEnvelope | undefined>(asked: Promise<Reply>) =>
  asked.catch((error: unknown): Reply | Refusal => {
    if (error instanceof ReportedError && error.reply && !error.reply.success) return error.reply
    throw error
  })

/** What every wrapper gives in the end. */
export type ApiResponse<Data> = Promise<ApiEnvelope<Data> | undefined>

/** What notices say when no answer has come: from the mall's own server, which may fail itself, and from the others. */
export const noResponseTexts = { lost: '网络不良', failing: '服务暂时不可用，请稍后再试', others: '请求失败' }

/** People look after their network only when that is what is wrong. */
export const noResponseText = () => (connection.isThere ? noResponseTexts.failing : noResponseTexts.lost)

/** Why something is not there that a page has asked for. */
export interface Failure {
  /** `lost`: no answer came. `signedOut`: the server gives it to signed-in users only. `missing`: there is none. */
  reason: 'lost' | 'refused' | 'signedOut' | 'missing'
  /** The server's words, or what is to be said of a server that fails; nothing where no network is there. */
  message: string
  /** Of a refusal. */
  code?: number | string
}

const lost = (): Failure => ({ reason: 'lost', message: connection.isThere ? noResponseTexts.failing : '' })

/**
 * For what shows an answer or else why there is none: gives the reply of a server that agrees, or the failure. All
 * wrappers end here alike, whether they give nothing or fail.
 */
export async function resultOf<Data>(asked: ApiResponse<Data>) {
  const reply = await asked.catch((error: unknown) => {
    if (!(error instanceof ReportedError)) console.error(error)
    return error instanceof ReportedError ? (error.reply as ApiEnvelope<Data> | undefined) : undefined
  })
  if (reply?.success) return { reply }
  if (!reply) return { failure: lost() }
  const why = isLoginExpired(reply.code) ? 'signedOut' : 'refused'
  return { failure: { reason: why, message: reply.message, code: reply.code } satisfies Failure as Failure }
}

/** For what does without: gives the data alone, or nothing when the server refused or did not answer. */
export const dataOf = async <Data>(asked: ApiResponse<Data>) => (await resultOf(asked)).reply?.data

/** The data of a response whatever its code, for the few requests whose refusals carry some. */
export const dataDespiteRefusal = <Data>(reply: ApiEnvelope<Data> | undefined) =>
  (reply as Success<Data> | undefined)?.data ?? undefined
