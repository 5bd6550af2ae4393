import { shallowReactive, watch, type Ref } from 'vue'
import type { PictureSource } from '@/kit'
import { partsOf } from '@/common/lists'
import { ReportedError } from '@/common/reply'
import { useApp } from '@/common/services'
import { uploadPicture } from '@/common/uploads'
import { pointAt } from '../forms/pointAt'
import { choosePictures } from './choosePictures'

/** A picture of a form, with its upload state. */
export interface FormPicture {
  /** On this device. */
  path: string
  /** Address of the uploaded picture. */
  address: string
  state: 'sending' | 'sent' | 'failed'
}

interface Options {
  max?: number
  source?: PictureSource
  /** Addresses of pictures that were uploaded earlier. */
  sent?: string[]
  /** Uploads a picture and resolves to its address. Default: upload to the mall. */
  store?: (path: string) => Promise<string>
  /**
   * A field of the form that holds the addresses, joined by commas. It provides the initial pictures and follows every
   * change.
   */
  field?: Ref<string>
}

export type Pictures = ReturnType<typeof usePictures>

/**
 * The pictures of a form. They upload while the user fills in the other fields. The form can only be submitted once all
 * have arrived:
 *
 *   const pictures = usePictures({ max: 3 })
 *   <picture-uploader :pictures="pictures" />
 *
 *   const addresses = pictures.addresses()
 *   if (!addresses) return
 */
export function usePictures({ max = 9, source, store, field, sent = partsOf(field?.value) }: Options = {}) {
  const app = useApp()

  async function send(picture: FormPicture) {
    picture.state = 'sending'
    try {
      picture.address = await (store?.(picture.path) ??
        uploadPicture(app, picture.path, { failure: '图片上传失败，请重试' }))
      picture.state = 'sent'
    } catch (error) {
      picture.state = 'failed'
      if (!(error instanceof ReportedError)) throw error
    }
  }

  const pictures = shallowReactive({
    max,
    list: sent.map((address): FormPicture => ({ path: address, address, state: 'sent' })),

    async add() {
      const paths = await choosePictures({ count: max - pictures.list.length, most: max, source })
      const added = paths.map((path) => shallowReactive<FormPicture>({ path, address: '', state: 'sending' }))
      pictures.list = [...pictures.list, ...added]
      await Promise.all(added.map(send))
    },
    retry: send,
    remove: (picture: FormPicture) => void (pictures.list = pictures.list.filter((each) => each !== picture)),

    /** Returns the addresses of all pictures. If one has not been uploaded, shows a message and returns undefined. */
    addresses() {
      const count = (state: FormPicture['state']) =>
        pictures.list.filter((picture) => picture.state === state).length
      if (count('sending')) return pointAt('unsent', `还有 ${count('sending')} 张图片正在上传中，请稍后`)
      if (count('failed')) return pointAt('unsent', '部分图片上传失败，请重新上传')
      return pictures.list.map(({ address }) => address)
    },
  })
  if (field)
    watch(
      () => pictures.list.flatMap(({ address }) => address || []).join(','),
      (addresses) => (field.value = addresses),
    )
  return pictures
}
