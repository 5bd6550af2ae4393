/** A picture of a form, with its upload state. */
export interface FormPicture {
  /** On this device. */
  path: string
  /** A small copy, once it has been made. Browsers need seconds to show several photos of full size. */
  preview?: string
  /** Address of the uploaded picture. */
  address: string
  state: 'sending' | 'sent' | 'failed'
  /** Cancels the upload. */
  cancel?: () => void
}

/** The pictures of a form that was closed before all of them had arrived. */
export interface ClosedForm {
  list: FormPicture[]
  /** Adds the pictures that have arrived to the stored form. */
  save: () => void
}
