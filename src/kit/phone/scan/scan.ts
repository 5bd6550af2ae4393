import { openLazyLayer } from '../../loadCode'
import type { Page } from '../../pages/page'

/** Scans a code with the camera. Resolves to its text, or undefined when the user cancels. */
export const scanCode = (page: Page | undefined) =>
  openLazyLayer(page, () => import('./ScannerView.vue'), {}, undefined)
