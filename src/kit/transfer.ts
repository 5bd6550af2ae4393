import { Capacitor } from '@capacitor/core'
import { fileNameOf, readFile } from './phone/files'
import { formFields, NoReply, parseBody, type HttpReply, type RequestData } from './request'

/**
 * Files of any size between this device and a server. An app sends and keeps them by their place on the phone: the bridge
 * between that and the web view carries no long video.
 */
export interface Transfer {
  url: string
  headers?: Record<string, string>
  onProgress?: (percent: number) => void
  /** Stops it. Like a lost network, that fails with `NoReply`. */
  signal?: AbortSignal
}

export interface Upload extends Transfer {
  /** The file, as a picker or a painter gave it. */
  path: string
  /** The form field that carries it. */
  name?: string
  fields?: RequestData
}

const ways = () => (Capacitor.isNativePlatform() ? import('./phone/transfer') : { send, receive })

/**
 * Sends a file with form fields. Phones send no fields: with some, the web view sends it itself, which only servers allow
 * that take files from any site, as storages do.
 */
export const upload = (file: Upload): Promise<HttpReply> =>
  whileItMoves(file, async (...sending) => (file.fields ? { send } : await ways()).send(file, ...sending))

/** Gives the path of the downloaded file on this device. */
export const download = (file: Transfer): Promise<{ statusCode: number; path: string }> =>
  whileItMoves(file, async (...receiving) => (await ways()).receive(file, ...receiving))

/** How long nothing may move before a transfer counts as lost. */
const patience = 60_000

export type Moved = (done: number, total: number) => void

async function whileItMoves<Answer>(
  file: Transfer,
  work: (moved: Moved, stop: AbortSignal) => Promise<Answer>,
) {
  const stop = new AbortController()
  const end = () => stop.abort()
  let timer = setTimeout(end, patience)
  const moved = (done: number, total: number) => {
    if (stop.signal.aborted) return
    clearTimeout(timer)
    timer = setTimeout(end, patience)
    if (total > 0) file.onProgress?.(Math.min(100, Math.floor((done / total) * 100)))
  }
  const stopped = new Promise<never>((_, fail) =>
    stop.signal.addEventListener('abort', () => fail(new Error('It was stopped, or nothing moved any more'))),
  )
  file.signal?.addEventListener('abort', end)
  if (file.signal?.aborted) end()
  try {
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
  const file = await readFile(path)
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
    /** What the web view has done before Capacitor took its requests over. */
    CapacitorWebXMLHttpRequest?: Pick<XMLHttpRequest, 'open'>
  }
}

/** `fetch` does not tell how far an upload has come, and would keep a whole download in memory. */
function ask(
  answer: 'text' | 'blob',
  { url, headers = {} }: Transfer,
  moved: Moved,
  stop: AbortSignal,
  form?: FormData,
) {
  return new Promise<XMLHttpRequest>((done, fail) => {
    const request = new XMLHttpRequest()
    // In an app, its own `open` would lead the whole file over the bridge.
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
