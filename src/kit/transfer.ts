import { Capacitor } from '@capacitor/core'
import { fileNameOf, readFile, securedAddress } from './phone/files'
import { withoutLocation } from './phone/videoLocation'
import { formFields, NoReply, parseBody, type HttpReply, type RequestData } from './request'

/**
 * Transfers files of any size between this device and a server. Apps pass native paths to the phone: the bridge to the
 * web view cannot carry a long video.
 */
export interface Transfer {
  url: string
  headers?: Record<string, string>
  onProgress?: (percent: number) => void
  /** Cancels the transfer, which then throws `NoReply` as for a lost network. */
  signal?: AbortSignal
}

export interface Upload extends Transfer {
  /** The path from a picker or a canvas. */
  path: string
  /** Name of the form field for the file. */
  name?: string
  fields?: RequestData
}

const ways = () => (Capacitor.isNativePlatform() ? import('./phone/transfer') : { send, receive })

/**
 * Uploads a file, with form fields if given. The phone's plugin cannot send fields, so the web view sends those uploads
 * itself. The server must allow requests from any origin, as storage services do.
 */
export const upload = (file: Upload): Promise<HttpReply> =>
  whileItMoves(file, async (...sending) => (file.fields ? { send } : await ways()).send(file, ...sending))

/** Resolves to the path of the downloaded file on this device. */
export const download = (file: Transfer): Promise<{ statusCode: number; path: string }> =>
  whileItMoves(file, async (...receiving) =>
    (await ways()).receive({ ...file, url: securedAddress(file.url) }, ...receiving),
  )

/** In ms without progress before a transfer counts as lost. */
const idleTimeout = 60_000

export type Moved = (done: number, total: number) => void

async function whileItMoves<Answer>(
  file: Transfer,
  work: (moved: Moved, stop: AbortSignal) => Promise<Answer>,
) {
  const stop = new AbortController()
  const end = () => stop.abort()
  let timer = setTimeout(end, idleTimeout)
  const moved = (done: number, total: number) => {
    if (stop.signal.aborted) return
    clearTimeout(timer)
    timer = setTimeout(end, idleTimeout)
    if (total > 0) file.onProgress?.(Math.min(100, Math.floor((done / total) * 100)))
  }
  const stopped = new Promise<never>((_, fail) =>
    stop.signal.addEventListener('abort', () => fail(new Error('It was stopped, or nothing moved any more'))),
  )
  file.signal?.addEventListener('abort', end)
  try {
    if (file.signal?.aborted) throw new Error('It was stopped before it began')
    return await Promise.race([stopped, work(moved, stop.signal)])
  } catch (error) {
    throw new NoReply(`${file.url}: ${String(error)}`, { cause: error })
  } finally {
    clearTimeout(timer)
    file.signal?.removeEventListener('abort', end)
  }
}

async function send(upload: Upload, moved: Moved, stop: AbortSignal): Promise<HttpReply> {
  const { path, name = 'file', fields } = upload
  const file = await withoutLocation(await readFile(path))
  const form = new FormData()
  for (const [key, value] of formFields(fields)) form.append(key, value)
  form.append(name, file, fileNameOf(path, file.type))
  const { status, responseText } = await ask('text', upload, moved, stop, form)
  return { statusCode: status, headers: {}, data: parseBody(responseText) }
}

async function receive(file: Transfer, moved: Moved, stop: AbortSignal) {
  const { status, response } = await ask('blob', file, moved, stop)
  return { statusCode: status, path: URL.createObjectURL(response as Blob) }
}

declare global {
  interface Window {
    /** The browser's own implementation, before Capacitor replaced it. */
    CapacitorWebXMLHttpRequest?: Pick<XMLHttpRequest, 'open'>
  }
}

/** `fetch` reports no upload progress, and would keep a whole download in memory. */
function ask(
  answer: 'text' | 'blob',
  { url, headers = {} }: Transfer,
  moved: Moved,
  stop: AbortSignal,
  form?: FormData,
) {
  return new Promise<XMLHttpRequest>((done, fail) => {
    const request = new XMLHttpRequest()
    // In an app, the replaced `open` would send the whole file over the bridge.
    const { open } = window.CapacitorWebXMLHttpRequest ?? request
    open.call(request, form ? 'POST' : 'GET', url, true)
    request.responseType = answer
    for (const [key, value] of Object.entries(headers)) request.setRequestHeader(key, value)
    const moving = form ? request.upload : request
    moving.onprogress = ({ loaded, total }) => moved(loaded, total)
    request.onload = () => done(request)
    request.onerror = () => fail(new Error('No network'))
    stop.addEventListener('abort', () => request.abort())
    request.send(form)
  })
}
