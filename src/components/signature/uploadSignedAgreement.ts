import { hideLoading, loadCode, showLoading } from '@/kit'
import { ReportedError } from '@/common/reply'
import type { Services } from '@/common/services'
import { uploadFile } from '@/common/uploads'
import type { PosterBox } from '../share/poster'
import { agreementParts } from './agreementParts'

interface SignatureDetails {
  /** Text before the signature. */
  label: string
  /** Address of the signature's picture. */
  signature: string
  day?: string
}

/**
 * Uploads a signed agreement as a picture. Resolves to its address, or to undefined when the picture could not be
 * painted.
 */
export async function uploadSignedAgreement(app: Services, text: HTMLElement, signed: SignatureDetails) {
  const code = await loadCode(() => import('../share/paintPoster'))
  if (!code) throw new ReportedError()
  showLoading('数据上传中')
  try {
    return await uploadFile(app, await code.paintPoster(agreementPoster(text, signed)))
  } catch (error) {
    if (error instanceof ReportedError) throw error
    console.warn('The signed agreement was not painted', error)
    return undefined
  } finally {
    hideLoading()
  }
}

/** The poster of a signed agreement: all of its content, the signature and the date. */
function agreementPoster(text: HTMLElement, { label, signature, day }: SignatureDetails): PosterBox {
  const [width, padding] = [375, 20]
  return {
    width,
    padding,
    gap: 10,
    fill: '#fff',
    parts: [
      ...agreementParts(text, width - 2 * padding),
      { text: label, size: 13 },
      { picture: signature, width: 160, height: 80, whole: true, essential: true },
      ...(day ? [{ text: `日期：${day}`, size: 13 }] : []),
    ],
  }
}
