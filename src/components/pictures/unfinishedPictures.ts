import type { Services } from '@/common/services'
import type { FormPicture } from './usePictures'

/** The pictures of a form that was closed before all of them had arrived. */
interface ClosedForm {
  list: FormPicture[]
  /** Adds the pictures that have arrived to the stored form. */
  save: () => void
}

const closedForms = new WeakMap<Services['$store'], Map<string, ClosedForm>>()

/** Closed forms whose pictures are still uploading or have failed, by stored field. */
export function unfinishedPictures({ $store }: Services) {
  const forms = closedForms.get($store) ?? new Map<string, ClosedForm>()
  closedForms.set($store, forms)
  return forms
}
