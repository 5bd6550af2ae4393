import { NoReply, toast, upload } from '@/kit'
import { isLoginExpired, readEnvelope, Told } from './reply'
import type { Services } from './services'
import { appConfig } from './settings'
import { getStored } from './stored'

interface Sending {
  onProgress?: (percent: number) => void
  /** What the person reads when no answer comes. */
  failure?: string
}

/** Sends a picture or a video of this device to the mall and gives its public address. */
export async function uploadFile(
  { $common }: Services,
  path: string,
  { onProgress, failure = '上传失败' }: Sending = {},
) {
  const token = getStored('token')
  const reply = await send(path, token, onProgress)
  const address = reply?.success && reply.data?.[0]?.fileUrl
  if (address) return address
  const message = reply?.message || failure
  void toast(message)
  if (isLoginExpired(reply?.code)) void $common.signInAgain(token)
  throw new Told(message, reply)
}

async function send(path: string, token: string, onProgress?: (percent: number) => void) {
  try {
    const reply = await upload({
      url: `${appConfig.baseUrl}/api/common/fileInfo/newUpload`,
      path,
      name: 'files',
      headers: { Authorization: token },
      onProgress,
    })
    return readEnvelope<{ fileUrl: string }[] | null>(reply)
  } catch (error) {
    if (!(error instanceof NoReply)) throw error
    return undefined
  }
}
