import { Capacitor } from '@capacitor/core'
import { FileTransfer, type FileTransferError } from '@capacitor/file-transfer'
import { parseBody } from '../request'
import type { Moved, Transfer, Upload } from '../transfer'
import { fileNameOf, newFileName, withFile } from './files'

/**
 * Runs a transfer with the phone's plugin. Its progress events cover all transfers, so each is identified by a fragment
 * in its URL, which servers never see. The plugin treats HTTP errors as failures, and cannot cancel a transfer: callers
 * drop late results.
 */
async function onPhone<Answer>(
  address: string,
  moved: Moved,
  work: (url: string) => Promise<Answer>,
): Promise<Answer | { statusCode: number; body: string }> {
  const url = `${address}#${newFileName('')}`
  const listener = await FileTransfer.addListener('progress', (state) => {
    if (state.url === url) moved(state.bytes, state.contentLength)
  })
  try {
    return await work(url)
  } catch (error) {
    const { httpStatus, body = '' } = (error as { data?: FileTransferError }).data ?? {}
    if (!httpStatus) throw error
    return { statusCode: httpStatus, body }
  } finally {
    void listener.remove()
  }
}

export async function send({ url, path, name = 'file', headers }: Upload, moved: Moved) {
  const sendFrom = (place: string) =>
    onPhone(url, moved, async (url) => {
      const sent = await FileTransfer.uploadFile({
        url,
        path: place,
        fileKey: name,
        headers,
        progress: true,
      })
      return { statusCode: Number(sent.responseCode), body: sent.response ?? '' }
    })
  const { statusCode, body } = await withFile(path, sendFrom, () => moved(0, 0))
  return { statusCode, headers: {}, data: parseBody(body) }
}

export async function receive({ url, headers }: Transfer, moved: Moved, stop: AbortSignal) {
  const { Directory, Filesystem } = await import('@capacitor/filesystem')
  // The name keeps only its extension: on Android, the plugin does not decode paths.
  const file = { directory: Directory.Cache, path: newFileName(fileNameOf(url).replace(/.*\./, 'file.')) }
  const { uri } = await Filesystem.getUri(file)
  const { statusCode } = await onPhone(url, moved, async (url) => {
    await FileTransfer.downloadFile({ url, path: uri, headers, progress: true })
    if (stop.aborted) await Filesystem.deleteFile(file)
    return { statusCode: 200 }
  })
  return { statusCode, path: Capacitor.convertFileSrc(uri) }
}
