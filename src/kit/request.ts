import { takePrefetched } from './early'

/** What a server answered, whatever its status. */
export interface HttpReply<Body = unknown> {
  statusCode: number
  headers: Record<string, string>
  /** Parsed when it is JSON, else the text. */
  data: Body
}

/** No answer came: no network, a time-out, a refused connection. */
export class NoReply extends Error {
  override name = 'NoReply'
}

/** The fields of a request; a bare text travels as JSON only. */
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

/**
 * Whether the last request has found a server, though perhaps one that fails: then the network is there. What a hotel's
 * network answers in its place is neither an error nor a record.
 */
export const connection = { isThere: true }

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
  const body = contentType.startsWith(jsonType) ? JSON.stringify(data ?? {}) : formBody(data)
  return inTime(timeout, async (signal) => {
    const sent =
      takePrefetched(address) ??
      fetch(address, {
        method: method.toUpperCase(),
        headers: { 'Content-Type': contentType, ...headers },
        body: inQuery ? undefined : body,
        signal,
      })
    return readReply(await sent)
  }).then(
    (reply) => {
      connection.isThere = reply.statusCode >= 500 || typeof reply.data === 'object'
      return reply
    },
    (error: unknown) => {
      connection.isThere = false
      throw error
    },
  )
}

/** Waits no longer than that, also where `fetch` does not listen to its signal, as on phones. */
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

export function parseBody(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}

/** Missing values are left out; lists and records travel as their JSON text. */
export function formFields(data: RequestData): [string, string][] {
  return Object.entries(data ?? {})
    .filter(([, value]) => value !== undefined)
    .map(([key, value]) => [
      key,
      typeof value === 'object' && value !== null ? JSON.stringify(value) : String(value ?? ''),
    ])
}

const formBody = (data: RequestData) => new URLSearchParams(formFields(data)).toString()
