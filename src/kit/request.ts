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
  try {
    const response = await fetch(query ? `${url}${url.includes('?') ? '&' : '?'}${query}` : url, {
      method: method.toUpperCase(),
      headers: { 'Content-Type': contentType, ...headers },
      body: inQuery
        ? undefined
        : contentType.startsWith(jsonType)
          ? JSON.stringify(data ?? {})
          : formBody(data),
      signal: AbortSignal.timeout(timeout),
    })
    return await readReply(response)
  } catch (error) {
    throw new NoReply(String(error), { cause: error })
  }
}

const readReply = async (response: Response): Promise<HttpReply> => ({
  statusCode: response.status,
  headers: Object.fromEntries(response.headers),
  data: parseBody(await response.text()),
})

function parseBody(text: string): unknown {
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

export interface UploadOptions {
  url: string
  /** Path of a file on this device, as a picker or a painter gave it. */
  path: string
  /** The form field that carries the file. */
  name?: string
  /** Name of the file in the form; servers look at its ending. */
  fileName?: string
  fields?: RequestData
  headers?: Record<string, string>
  timeout?: number
  onProgress?: (percent: number) => void
}

/** Sends a file with form fields. The reply's body stays as the server wrote it when it is no JSON. */
export async function upload(options: UploadOptions): Promise<HttpReply> {
  const { url, path, name = 'file', fields, headers = {}, timeout = defaultTimeout, onProgress } = options
  const file = await readFile(path)
  const form = new FormData()
  for (const [key, value] of formFields(fields)) form.append(key, value)
  form.append(name, file, options.fileName ?? fileNameOf(path, file.type))

  if (!onProgress) {
    try {
      const signal = AbortSignal.timeout(timeout)
      return await readReply(await fetch(url, { method: 'POST', headers, body: form, signal }))
    } catch (error) {
      throw new NoReply(`upload to ${url}`, { cause: error })
    }
  }

  // Only this older way tells how far an upload has come.
  return new Promise((done, fail) => {
    const sending = new XMLHttpRequest()
    sending.open('POST', url)
    sending.timeout = timeout
    for (const [key, value] of Object.entries(headers)) sending.setRequestHeader(key, value)
    sending.upload.onprogress = ({ loaded, total }) => onProgress(Math.floor((loaded / total) * 100))
    sending.onload = () =>
      done({ statusCode: sending.status, headers: {}, data: parseBody(sending.responseText) })
    sending.onerror = sending.ontimeout = sending.onabort = () => fail(new NoReply(`upload to ${url}`))
    sending.send(form)
  })
}

async function readFile(path: string) {
  try {
    return await (await fetch(path)).blob()
  } catch (error) {
    throw new NoReply(`${path} cannot be read`, { cause: error })
  }
}

function fileNameOf(path: string, type: string) {
  const written = path.split(/[?#]/)[0]!.split('/').at(-1)!
  return written.includes('.')
    ? written
    : `${written || 'file'}.${type.split('/')[1]?.split('+')[0] || 'bin'}`
}

export interface Download {
  /** Path of the downloaded file on this device. */
  done: Promise<{ statusCode: number; path: string }>
  abort: () => void
}

export function download(url: string, onProgress?: (percent: number) => void): Download {
  const stop = new AbortController()
  return { done: receive(url, stop.signal, onProgress), abort: () => stop.abort() }
}

async function receive(url: string, signal: AbortSignal, onProgress?: (percent: number) => void) {
  try {
    const response = await fetch(url, { signal })
    const total = Number(response.headers.get('content-length'))
    const parts: BlobPart[] = []
    let received = 0
    for (const reader = response.body?.getReader(); reader;) {
      const { done, value } = await reader.read()
      if (done) break
      parts.push(value)
      received += value.length
      if (total) onProgress?.(Math.min(100, Math.floor((received / total) * 100)))
    }
    const type = response.headers.get('content-type') ?? undefined
    return { statusCode: response.status, path: URL.createObjectURL(new Blob(parts, { type })) }
  } catch (error) {
    throw new NoReply(`download of ${url}`, { cause: error })
  }
}
