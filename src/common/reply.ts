/** The body of every server's reply. Some servers write the code as a text. */
export interface ApiEnvelope<Data = unknown> {
  code: number | string
  success: boolean
  data: Data
  /** A text for the user; some replies have it in `msg`. */
  message: string
  msg?: string
}

/** Stands for what is no envelope, such as the error page of a proxy. */
export const unreadable: ApiEnvelope<null> = {
  code: 500,
  success: false,
  data: null,
  message: '服务器繁忙，请稍后再试',
}

/** Reads a reply's body. What is no record counts as a refusal. */
export const readEnvelope = <Data>(body: unknown) =>
  (body && typeof body === 'object' && !Array.isArray(body) ? body : unreadable) as ApiEnvelope<Data>

/** Codes that end the sign-in. */
const LoginExpiredCodes: unknown[] = [1011008, 1011004, 1011006]
export const isLoginExpired = (code: unknown) => LoginExpiredCodes.includes(code)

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
export class Told extends Error {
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
export const answerOf = <Answer>(asked: Promise<Answer>) =>
  asked.catch((error: unknown) => {
    if (!(error instanceof Told)) throw error
    return undefined
  })
