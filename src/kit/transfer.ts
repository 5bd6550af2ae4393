import { formFields, NoReply, parseBody, readReply, type HttpReply, type RequestData } from './request'

const defaultTimeout = 60_000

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
