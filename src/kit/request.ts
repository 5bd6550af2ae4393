import { takePrefetched } from './early'

/** A server's response with any status code. */
export interface HttpReply<Body = unknown> {
  statusCode: number
  headers: Record<string, string>
  /** Parsed JSON, or the text when it is not JSON. */
  data: Body
  /** When the request was sent, by the phone's clock. Unknown for prefetched responses. */
  requestedAt?: number
}

/** No response arrived: no network, a timeout, a refused connection. */
export class NoReply extends Error {
  override name = 'NoReply'
}

/** The fields of a request. A plain text is the body of a JSON request, as it is: an id has no quotation marks. */
export type RequestData = object | string | undefined | null

export const formType = 'application/x-www-form-urlencoded'
export const jsonType = 'application/json'

export interface RequestOptions {
  url: string
  method?: string
  data?: RequestData
  headers?: Record<string, string>
  contentType?: string
  timeout?: number
}

const defaultTimeout = 60_000

/** What the latest requests have shown about the servers. */
export const connection = {
  /**
   * Whether the last one reached a server, even a failing one, which shows that there is a network. The sign-in page of
   * a hotel's network is neither an error nor JSON.
   */
  isThere: true,
  /**
   * The time until which an overloaded server has last asked to wait, by the phone's clock. It stays when other
   * servers respond.
   */
  retryAt: 0,
}

export async function request({
  url,
  method = 'GET',
  data,
  headers,
  contentType = formType,
  timeout = defaultTimeout,
}: RequestOptions): Promise<HttpReply> {
  const inQuery = method.toUpperCase() === 'GET'
  const query = inQuery && data ? formBody(data) : ''
  const address = query ? `${url}${url.includes('?') ? '&' : '?'}${query}` : url
  const jsonBody = typeof data === 'string' ? data : JSON.stringify(data ?? {})
  const body = contentType.startsWith(jsonType) ? jsonBody : formBody(data)
  return inTime(timeout, async (signal) => {
    const prefetched = takePrefetched(address)
    const requestedAt = prefetched ? undefined : Date.now()
    const sent =
      prefetched ??
      fetch(address, {
        method: method.toUpperCase(),
        headers: { 'Content-Type': contentType, ...headers },
        body: inQuery ? undefined : body,
        signal,
      })
    return { ...(await readReply(await sent)), requestedAt }
  }).then(
    (reply) => {
      const isFailing = reply.statusCode === 429 || reply.statusCode >= 500
      connection.isThere = isFailing || typeof reply.data === 'object'
      const retryAfter = readRetryAfter(reply.headers)
      if (retryAfter) connection.retryAt = Date.now() + retryAfter
      return reply
    },
    (error: unknown) => {
      connection.isThere = false
      throw error
    },
  )
}

/** Enforces the timeout also where `fetch` ignores its signal, as on phones. */
async function inTime<Answer>(timeout: number, work: (signal: AbortSignal) => Promise<Answer>) {
  const stop = new AbortController()
  let timer: ReturnType<typeof setTimeout> | undefined
  const late = new Promise<never>((_, fail) => {
    timer = setTimeout(() => {
      fail(new Error(`No answer within ${timeout} ms`))
      stop.abort()
    }, timeout)
  })
  try {
    return await Promise.race([work(stop.signal), late])
  } catch (error) {
    throw new NoReply(String(error), { cause: error })
  } finally {
    clearTimeout(timer)
  }
}

const readReply = async (response: Response): Promise<HttpReply> => ({
  statusCode: response.status,
  headers: Object.fromEntries(response.headers),
  data: parseBody(await response.text()),
})

const longestRetryAfter = 300_000

/** Returns ms. The header contains a number of seconds or a date. */
function readRetryAfter({ 'retry-after': value = '', date = '' }: HttpReply['headers']) {
  const time = Number(value) * 1000 || Date.parse(value) - Date.parse(date)
  return Math.min(Math.max(time || 0, 0), longestRetryAfter)
}

export function parseBody(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}

/** Undefined values are left out; lists and records are sent as JSON texts. */
export function formFields(data: RequestData): [string, string][] {
  return Object.entries(data ?? {})
    .filter(([, value]) => value !== undefined)
    .map(([key, value]) => [
      key,
      typeof value === 'object' && value !== null ? JSON.stringify(value) : String(value ?? ''),
    ])
}

const formBody = (data: RequestData) => new URLSearchParams(formFields(data)).toString()
